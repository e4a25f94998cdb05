#pragma once
// Typed values through a stream whose type only the flyweight knows. No code of this component calls them.
#include "foundation/statusProxy.h"

namespace nOSTRA100::nQXQuillet000::nInternal {
using tStreamValue = std::variant<std::string, Wide, u8, i8, u16, i16, u32, i32, u64, i64, f32, f64>;

class iDataReaderRefFlyweight {
 public:
  virtual ~iDataReaderRefFlyweight() = default;
  virtual void read(void* reader, tStreamValue& value, tStatusProxy status) const = 0;  // of the type that value has
};
class iDataWriterRefFlyweight {
 public:
  virtual ~iDataWriterRefFlyweight() = default;
  virtual void write(void* writer, const tStreamValue& value, tStatusProxy status) const = 0;
};

// For the broker's streams, those of inlineStream.h, and none: that one reads 0, leaves texts and writes nothing.
extern const iDataReaderRefFlyweight &kDataReader, &kInlineReader, &kNullReader;
extern const iDataWriterRefFlyweight &kDataWriter, &kInlineWriter, &kNullWriter;
}  // namespace nOSTRA100::nQXQuillet000::nInternal
