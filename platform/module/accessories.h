#pragma once
// What plugs into a module: the memory image of an accessory, and the queue that tells of its coming and going.
#include "platform/qxorbu/stream.h"

namespace modules {
struct tAccessoryBlock {
  u16 id = 0;  // accessoryBlock
  std::vector<std::byte> content;
};
std::vector<std::byte> accessoryImage(u16 vendor, u16 product, u32 number, std::string_view name,
                                      std::string_view family, std::span<const tAccessoryBlock> blocks = {});
std::vector<std::byte> accessoryImage(u16 product);  // as it is sold; its kind stands in installation.cpp
u16 accessoryCRC(std::span<const std::byte> bytes);
double accessoryScale(std::span<const std::byte> image);  // what it really does, whatever its memory says of that

void postAccessoryEvent(const nQXORB100::tGUID& device);  // an accessory may have been connected or removed
}  // namespace modules
