#pragma once
// Routes, terminals and topographies.
#include "platform/qxpalu/log.h"
#include "platform/qxvdxfu/strings.h"

namespace nQXMRU220 {
struct iPrimitiveSettingsManager : virtual Object {
  virtual u32 isRemote(Status&) = 0;                  // 0 = local
  virtual Wide& getHostName(Wide& out, Status&) = 0;  // local: empty
  virtual u32 reservePrimitiveID(Status&) = 0;
  virtual void releasePrimitiveID(u32, Status&) = 0;
  virtual void addPrimitive(const Record&, std::string_view supervisorClass, const Env&, Status&) = 0;
  virtual void removePrimitive(u32 id, const Env&, Status&) = 0;
  virtual void updatePrimitive(const Record&, const Env&, u32 changed, Status&) = 0;
};
class tRouteSpecifier {
 public:
  explicit tRouteSpecifier(Status&);
  void initialize(iPrimitiveSettingsManager*, Status&);
  void setDefaultDevice(const Guid&, Status&);
  void setSource(const Wide&, Status&);
  void setDestination(const Wide&, Status&);
  void setDestinations(const std::vector<Wide>&, Status&);
  void setSignalModifiers(u32, Status&);  // 0 as is, 2 inverted
  void setPreferredTriggerGroupName(const std::string&, Status&);
  void setPassthroughTerminalGroupName(const std::string&, Status&);
  void bounceOffPreferredTriggerGroup(u32, Status&);
  void setErrorOnIdenticalTerminals(u32, Status&);
  void attachAttributeToPolarity(i32, Status&);
  void attachAttributeToSource(i32, Status&);
  void attachAttributeToDestination(i32, Status&);
  void compile(Status&);
  void release(Status&);
  u32 expectsControlOperations(Status&);
  u32 expectsCommitControlOperation(Status&);
  u32 expectsUncommitControlOperation(Status&);
  Op getCommitControlOperation(Status&);
  Op getUncommitControlOperation(Status&);
};
struct iTerminalUtilities {
  virtual ~iTerminalUtilities() = default;

  virtual void getFullName(const Wide& terminal, const Guid& device, Wide& out, Status&) = 0;
  virtual void resolve(const Wide& terminal, const Guid& device, Guid& owner, std::string& localName, Status&) = 0;
  virtual void resolveOwner(const Wide& terminal, Guid& owner, std::string& localName, Status&) = 0;
  virtual u32 isSameTerminal(const Wide&, const Wide&, const Guid& device, Status&) = 0;
  virtual const u32& getTerminalID(const Guid& device, const std::string& localName, Status&) = 0;
  virtual u32 hasRoutingAttribute(const Guid& device, u32 terminalID, const std::string& attribute, Status&) = 0;
};
struct tTerminalUtilitiesFactory {
  static iTerminalUtilities* createTerminalUtilities(u32 isRemote, const Wide& host, Status&);
  static void destroyTerminalUtilities(iTerminalUtilities*&, Status&);
};
}  // namespace nQXMRU220
namespace nQXMRU210 {
struct tTopographyInformation {
  u32 version;
  std::vector<std::byte> description;
  std::vector<u32> sideTable;
  std::vector<std::string> terminalSets;
};
struct iTopography : virtual nQXORB100::iCloneableExternalizable {
  virtual const tTopographyInformation* getTopographyInformation() = 0;
};
}  // namespace nQXMRU210
namespace nQXMRU230 {
struct iReferenceCountingTopography : virtual nQXMRU210::iTopography {
  virtual void addRef(i32& code) = 0;
  virtual void release(i32& code) = 0;
};
struct tDecompressor {
  static const nQXMRU210::tTopographyInformation* decompressTopography(tSSVersion, u32 size, const void* block,
                                                                       u32 blockSize, const u32* side, u32 sideEntries,
                                                                       const char* const* terminalSets, void*& handle,
                                                                       i32& code);
  static void cleanupTopographyDecompression(const nQXMRU210::tTopographyInformation*&, void*& handle, i32& code);
};
class tTerminalOperationSpecifier {
 public:  // only for a "special terminal", which no caller gives
  void initialize(nQXMRU220::iPrimitiveSettingsManager*, Status&);
  void setDefaultDevice(const Guid&, Status&);
  void setWhatToDo(u32, Status&);
  void setTerminal(const Wide&, Status&);
  void compile(Status&);
  void release(Status&);
  u32 expectsCommitControlOperation(Status&);
  u32 expectsUncommitControlOperation(Status&);
  Op getCommitControlOperation(Status&);
  Op getUncommitControlOperation(Status&);
};
}  // namespace nQXMRU230
