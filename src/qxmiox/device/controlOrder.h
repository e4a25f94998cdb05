#pragma once
// The order in which the parts of a device commit, start, stop and uncommit, as data.
#include "platform/names.h"
#include "platform/types.h"

namespace nOSTRAX100 {
struct tControlStep {
  enum ePart : u8 { channels, faults, transfer, timing, accessory };  // the first two are a family's own records
  ePart part = channels;
  u32 action = 0;  // of namespace action
};
struct tControlOrder {
  std::span<const tControlStep> commit, start, stop, uncommit;
};

namespace controlOrder {
using enum tControlStep::ePart;
using namespace action;

inline constexpr tControlStep kStop[] = {
    {timing, stop}, {transfer, stop}, {channels, stop}, {channels, timingStop}, {timing, timingStop}};

// Modules that convert sample by sample
inline constexpr tControlStep kSampledCommit[] = {
    {channels, commit}, {transfer, commit}, {timing, commit}, {accessory, commit}};
inline constexpr tControlStep kSampledStart[] = {{timing, timingStart}, {channels, timingStart}, {channels, start},
                                                 {timing, timingArm},   {transfer, start},       {timing, start}};
inline constexpr tControlStep kSampledUncommit[] = {
    {accessory, uncommit}, {timing, uncommit}, {transfer, uncommit}, {channels, uncommit}};
inline constexpr tControlOrder kSampled{kSampledCommit, kSampledStart, kStop, kSampledUncommit};

// Modules with a resampling engine
inline constexpr tControlStep kResampledCommit[] = {
    {channels, commit}, {accessory, commit}, {transfer, commit}, {timing, commit}};
inline constexpr tControlStep kResampledStart[] = {
    {accessory, timingStart}, {timing, timingStart}, {channels, timingStart}, {channels, start},
    {timing, timingArm},      {transfer, start},     {timing, start}};
inline constexpr tControlStep kResampledUncommit[] = {
    {timing, uncommit}, {transfer, uncommit}, {accessory, uncommit}, {channels, uncommit}};
inline constexpr tControlOrder kResampled{kResampledCommit, kResampledStart, kStop, kResampledUncommit};

// Their outputs, whose engine needs no arming
inline constexpr tControlStep kResampledOutputStart[] = {{accessory, timingStart}, {timing, timingStart},
                                                         {channels, timingStart},  {channels, start},
                                                         {transfer, start},        {timing, start}};
inline constexpr tControlOrder kResampledOutput{kResampledCommit, kResampledOutputStart, kStop, kResampledUncommit};
}  // namespace controlOrder
}  // namespace nOSTRAX100
