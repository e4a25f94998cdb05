#pragma once
// Scaling strategies: where the samples of each channel lie in the caller's buffer. A scaler moves them.
#include <algorithm>

#include "platform/qxmdbgu/status.h"

namespace nQXMSRL100 {
enum : u32 { kScaled = 2, kCodes16 = 5, kCodes32 = 6 };  // formats of the caller's samples: f64 in units, plain codes

struct iScaler {  // one a channel; made by reader and writer
  virtual ~iScaler() = default;
  // Moves one block between raw scans and a column of the buffer; answers the samples moved.
  virtual u32 scale(void* column, u32 rowStride, u64 dataA, u64 dataB, u32 zero, void* passThrough, u32 format,
                    Status&) = 0;
};

class tScalingStrategy {
 public:
  explicit tScalingStrategy(u32 scaledDataFormat) : format(scaledDataFormat) {}
  virtual ~tScalingStrategy() = default;
  void setChannelIDVtr(const std::vector<u32>& value) { channelIDs = value; }  // positions in the list of scalers
  void setScalerVtr(const std::vector<iScaler*>& value) { scalers = value; }
  virtual u32 scale(u64 firstSample, u64 dataA, u64 dataB, Status&) = 0;  // one block of every channel
  virtual void endScaling(u64 /*samplesPerChannel*/, Status&) {}          // after the last block that arrived

 protected:
  // Channel p starts p x columnStride bytes behind the first column.
  u32 scaleColumns(std::byte* first, u64 columnStride, u32 rowStride, u64 dataA, u64 dataB, Status&);

  std::vector<u32> channelIDs;
  std::vector<iScaler*> scalers;
  void* passThrough = nullptr;

 private:
  const u32 format;
};

template <class T>
inline constexpr u32 kFormatOf = std::is_floating_point_v<T> ? kScaled
                                 : sizeof(T) == 2            ? kCodes16
                                                             : kCodes32;

template <class T>  // i16 or i32: codes, scan after scan
class tInterleavedInputScalingStrategy : public tScalingStrategy {
 public:
  explicit tInterleavedInputScalingStrategy(T* buffer) : tScalingStrategy(kFormatOf<T>), buffer(buffer) {}
  u32 scale(u64 firstSample, u64 dataA, u64 dataB, Status& status) override {
    T* row = buffer + firstSample * channelIDs.size();
    return scaleColumns(reinterpret_cast<std::byte*>(row), sizeof(T), static_cast<u32>(channelIDs.size() * sizeof(T)),
                        dataA, dataB, status);
  }

 private:
  T* buffer;
};

template <class T>  // f64: channel p's samples from p x samplesPerChannel on
class tNoninterleavedInputScalingStrategy : public tScalingStrategy {
 public:
  tNoninterleavedInputScalingStrategy(T* buffer, u64 samplesPerChannel)
      : tScalingStrategy(kFormatOf<T>), buffer(buffer), capacity(samplesPerChannel) {}
  u32 scale(u64 firstSample, u64 dataA, u64 dataB, Status& status) override {
    return scaleColumns(reinterpret_cast<std::byte*>(buffer + firstSample), capacity * sizeof(T), sizeof(T), dataA,
                        dataB, status);
  }
  void endScaling(u64 samplesPerChannel, Status&) override {  // a short read: the blocks move together
    if (samplesPerChannel >= capacity) return;
    for (u64 channel = 1; channel < channelIDs.size(); ++channel)
      std::copy_n(buffer + channel * capacity, samplesPerChannel, buffer + channel * samplesPerChannel);
  }

 private:
  T* buffer;
  u64 capacity;
};
}  // namespace nQXMSRL100
