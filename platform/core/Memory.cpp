#include "platform/core/Memory.h"

#include "platform/core/MainLoop.h"

#include <malloc.h>

namespace platform {

void KeepFreedMemory() {
    constexpr int largePicture = 32 << 20;
    mallopt(M_MMAP_THRESHOLD, largePicture);
    mallopt(M_TRIM_THRESHOLD, 4 * largePicture);
}

void PreallocateMemory(int megabytes) {
    constexpr size_t megabyte = 1 << 20, page = 4096;
    std::vector<std::unique_ptr<char[]>> blocks(size_t(std::max(0, megabytes)));
    for (auto& block : blocks) block = std::make_unique_for_overwrite<char[]>(megabyte);
    auto touch = [blocks = std::move(blocks)] {
        for (const auto& block : blocks)
            for (size_t at = 0; at < megabyte; at += page) const_cast<volatile char&>(block[at]) = 0;
    };
    MainLoop::Get().InBackground(std::move(touch), [] {});
}

} // namespace platform
