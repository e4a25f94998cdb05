#pragma once
// Typed values of attributes and calibration contexts.
#include "platform/qxmdbgu/status.h"

namespace nQXAVL100 {
using tValueData =
    std::variant<std::monostate, i32, u32, double, Wide, std::vector<i32>, std::vector<double>, std::vector<Wide>>;

class iValue : public virtual Object {
 public:
  virtual const tValueData& getData() const = 0;
  virtual void assign(const iValue& source, Status&) = 0;  // other type: wrongClass, unchanged
};

template <class T>  // T: any type of tValueData but the first
class tValue : public iValue {
 public:
  explicit tValue(T value = {}) : data(std::move(value)) {}
  tValue(const iValue& source, Status& status) : data(T{}) { assign(source, status); }
  const T& get() const { return std::get<T>(data); }
  const tValueData& getData() const override { return data; }
  void assign(const iValue& source, Status& status) override {
    if (status.isFatal()) return;
    if (const T* value = std::get_if<T>(&source.getData()))
      data = *value;
    else
      status.mergeCode(code::wrongClass);
  }

 private:
  tValueData data;
};

class tAnyValue : public iValue {  // takes a value of any type; for callers that do not know it
 public:
  const tValueData& getData() const override { return data; }
  void assign(const iValue& source, Status& status) override {
    if (!status.isFatal()) data = source.getData();
  }

 private:
  tValueData data;
};
}  // namespace nQXAVL100
