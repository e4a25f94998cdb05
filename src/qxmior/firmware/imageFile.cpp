#include "qxmior/firmware/imageFile.h"

#include "platform/names.h"
#include "platform/os/system.h"
#include "platform/qxmdbgu/errors.h"

std::vector<std::byte> readImageFile(const Wide& path, Status& status) {
  if (status.isFatal()) return {};
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(os::openForReading(path), std::fclose);
  if (!file) {
    raise(status, {code::fileOrKeyNotOpened});
    return {};
  }
  if (std::fseek(file.get(), 0, SEEK_END) != 0) raise(status, {code::fileSeekFailed});
  const long size = std::ftell(file.get());
  if (size < 0 || size >= 0xFFFFFFFF) raise(status, {code::imageSizeWrong});  // a directory has no size either
  if (std::fseek(file.get(), 0, SEEK_SET) != 0) raise(status, {code::fileSeekFailed});
  if (status.isFatal()) return {};

  std::vector<std::byte> contents(static_cast<std::size_t>(size));
  if (std::fread(contents.data(), 1, contents.size(), file.get()) != contents.size()) {
    raise(status, {code::fileTooShort});
    return {};
  }
  return contents;
}
