#pragma once
// Terminals: the streams that a device expert offers to the task.
#include "platform/qxvdxfu/experts.h"

namespace nQXMSEL200 {
struct iStreamFlavor {};  // input or output; nothing else is asked of it
struct tStreamFlavorFactory {
  static iStreamFlavor* createInputStreamFlavor(Status&);
  static iStreamFlavor* createOutputStreamFlavor(Status&);
  static void destroyStreamFlavor(iStreamFlavor*&, Status&);
};

class tTerminal {  // one stream of a device
 public:
  explicit tTerminal(u32 /*kind*/ = 1) {}
  void setPrimitiveID(u32 value) { primitiveID = value; }
  void setStreamFlavor(iStreamFlavor* value) { flavor = value; }
  void setRawDataWidth(u32 bytesPerScan) { rawDataWidth = bytesPerScan; }
  void setEnvironment(const Env&) {}  // as the next one, of no use to simulated modules
  void setMaskingEnabled(u32) {}
  u32 getPrimitiveID() const { return primitiveID; }
  iStreamFlavor* getStreamFlavor() const { return flavor; }
  u32 getRawDataWidth() const { return rawDataWidth; }

 private:
  u32 primitiveID = 0xFFFFFFFF, rawDataWidth = 0;
  iStreamFlavor* flavor = nullptr;
};
struct iTerminalProviderExpert : virtual Object {
  virtual void addTerminals(nQXMEL200::iItemAdder<const tTerminal*>&, u32& flag, Status&) = 0;  // nobody reads the flag
};

struct iStreamWithProperties {
  virtual ~iStreamWithProperties() = default;
  virtual u32 getPrimitiveID(Status&) const = 0;
};
struct iStreamProvider : virtual Object {
  virtual void addStreams(nQXMEL200::iItemAdder<const iStreamWithProperties*>&, u32& flag, Status&) = 0;
};

u64 getDefaultContinuousBufferSize(f64 rate);  // samples a channel: one second, at least 1000
}  // namespace nQXMSEL200
