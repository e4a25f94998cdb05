#include "platform/qxmxdfu/identifiers.h"

namespace nQXMRL100 {
void tGeneralIdentifier::writeExternal(nQXORB100::iObjectWriter& writer, i32& code) const {
  write(writer, std::tie(kind, device, component, instance), code);
}
void tGeneralIdentifier::readExternal(nQXORB100::iObjectReader& reader, i32& code) {
  read(reader, std::tie(kind, device, component, instance), code);
}

void tPrimitiveSettings::writeExternal(nQXORB100::iObjectWriter& writer, i32& code) const { writer.writeU32(id, code); }
void tPrimitiveSettings::readExternal(nQXORB100::iObjectReader& reader, i32& code) { read(reader, id, code); }
}  // namespace nQXMRL100
