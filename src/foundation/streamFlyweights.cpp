/*
 * Passes typed values through a stream that the caller holds only as a void pointer. Each
 * flyweight casts the pointer back to its own stream type and visits the variant, which selects
 * the readFrom or writeTo overload for that stream and value type. The cast checks nothing, so
 * flyweight and stream must match.
 */
#include "foundation/streamFlyweights.h"

#include "foundation/inlineStream.h"

namespace nOSTRA100::nQXQuillet000::nInternal {
namespace {
using nQXAPAL000::tDataReader, nQXAPAL000::tDataWriter;

template <class T>
void readFrom(Reader* in, T& value, tStatusProxy status) {
  // The stream functions take a plain code, so it is copied out and handed back through setCode,
  // where the merge rule applies. The stream is called on an errored status, too, and value takes
  // what it returns.
  i32 code = status.getCode();
  value = (in->*nQXORB100::wire<T>.second)(code);
  status.setCode(code, {}, {}, 0);  // these streams tell no place
}
template <class T>
void writeTo(Writer* out, const T& value, tStatusProxy status) {
  i32 code = status.getCode();
  (out->*nQXORB100::wire<T>.first)(value, code);
  status.setCode(code, {}, {}, 0);
}
template <class T>
void readFrom(tDataReader* in, T& value, tStatusProxy status) {
  value = in->read<T>(status);
}
template <class T>
void writeTo(tDataWriter* out, const T& value, tStatusProxy status) {
  out->write(value, status);
}
// Pointers to this type are not dereferenced, so a null stream will do.
struct tNothing {};
template <class T>
void readFrom(tNothing*, T& value, tStatusProxy) {
  if constexpr (std::is_arithmetic_v<T>) value = 0;
}
template <class T>
void writeTo(tNothing*, const T&, tStatusProxy) {}

template <class Stream>
class tDataReaderRefFlyweight : public iDataReaderRefFlyweight {
  void read(void* reader, tStreamValue& value, tStatusProxy status) const override {
    // The alternative held on entry decides what is read: to read a u16, the caller passes a value
    // that already holds one.
    std::visit([&](auto& held) { readFrom(static_cast<Stream*>(reader), held, status); }, value);
  }
};
template <class Stream>
class tDataWriterRefFlyweight : public iDataWriterRefFlyweight {
  void write(void* writer, const tStreamValue& value, tStatusProxy status) const override {
    std::visit([&](const auto& held) { writeTo(static_cast<Stream*>(writer), held, status); }, value);
  }
};

const tDataReaderRefFlyweight<Reader> dataReader{};
const tDataWriterRefFlyweight<Writer> dataWriter{};
const tDataReaderRefFlyweight<tDataReader> inlineReader{};
const tDataWriterRefFlyweight<tDataWriter> inlineWriter{};
const tDataReaderRefFlyweight<tNothing> nullReader{};
const tDataWriterRefFlyweight<tNothing> nullWriter{};
}  // namespace

// constinit has these references bound before any dynamic initialization, so initializers of other
// static objects can use them in whatever order they run.
constinit const iDataReaderRefFlyweight &kDataReader = dataReader, &kInlineReader = inlineReader,
                                        &kNullReader = nullReader;
constinit const iDataWriterRefFlyweight &kDataWriter = dataWriter, &kInlineWriter = inlineWriter,
                                        &kNullWriter = nullWriter;
}  // namespace nOSTRA100::nQXQuillet000::nInternal
