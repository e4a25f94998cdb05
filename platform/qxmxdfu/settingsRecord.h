#pragma once
// A settings record is its list of fields: copying, comparing and the stream form follow from `fields`.
#include "platform/qxmxdfu/identifiers.h"

template <class Self>
class tSettingsRecord : public nQXMRL100::tPrimitiveSettings {
 public:
  std::unique_ptr<nQXORB100::iCloneable> clone(i32& code) const override {
    return code < 0 ? nullptr : std::make_unique<Self>(static_cast<const Self&>(*this));
  }
  void writeExternal(Writer& out, i32& code) const override {
    write(out, Self::fields(static_cast<const Self&>(*this)), code);
    tPrimitiveSettings::writeExternal(out, code);  // the base part comes last
  }
  void readExternal(Reader& in, i32& code) override {
    read(in, Self::fields(static_cast<Self&>(*this)), code);
    tPrimitiveSettings::readExternal(in, code);
  }
  friend bool operator==(const Self& a, const Self& b) { return Self::fields(a) == Self::fields(b); }
};

template <class Wire, class T>
struct tOnWire {  // a member that travels in another width
  T value{};
  bool operator==(const tOnWire&) const = default;
  void writeExternal(Writer& out, i32& code) const { write(out, static_cast<Wire>(value), code); }
  void readExternal(Reader& in, i32& code) {
    Wire wire{};
    read(in, wire, code);
    if (code >= 0) value = static_cast<T>(wire);
  }
};
