#include "engine/draw/memory.h"

#include <array>
#include <bit>
#include <cstdlib>
#include <mutex>
#include <new>
#include <sys/mman.h>
#include <unistd.h>
#include <utility>

namespace eng {
namespace {

constexpr std::size_t smallest = 32 << 10, slab = 2 << 20;  // bytes; a slab is one large page of the system

// Pieces of slabs that nobody uses just now, by size: each list has pieces twice as large as the one before.
struct Piece {
    Piece* next;
};
std::array<Piece*, std::countr_zero(slab / smallest)> left;
std::size_t leftBytes = 0;
std::mutex mutex;  // of all this: the worker makes pictures, too

std::size_t listOf(std::size_t bytes) { return std::size_t(std::countr_zero(std::bit_ceil(bytes) / smallest)); }

void* slabs(std::size_t bytes) {
    void* memory = std::aligned_alloc(slab, (bytes + slab - 1) / slab * slab);
    if (!memory) throw std::bad_alloc();
    madvise(memory, bytes, MADV_HUGEPAGE);
    return memory;
}

}

void* takePages(std::size_t bytes) {
    if (bytes <= smallest / 2) return ::operator new(bytes);
    if (bytes > slab / 2) return slabs(bytes);
    const std::size_t number = listOf(std::max(bytes, smallest)), size = smallest << number;
    const std::lock_guard lock(mutex);
    Piece*& first = left[number];
    if (!first) {
        auto* const fresh = static_cast<std::byte*>(slabs(slab));
        for (std::size_t at = slab; at > 0; at -= size) first = new (fresh + at - size) Piece{first};
        leftBytes += slab;
    }
    leftBytes -= size;
    return std::exchange(first, first->next);
}

void givePages(void* memory, std::size_t bytes) noexcept {
    if (bytes <= smallest / 2) return ::operator delete(memory);
    if (bytes > slab / 2) return std::free(memory);
    const std::size_t number = listOf(std::max(bytes, smallest));
    const std::lock_guard lock(mutex);
    left[number] = new (memory) Piece{left[number]};
    leftBytes += smallest << number;
}

void returnPages(std::size_t allBut) {
    const std::size_t page = sysconf(_SC_PAGESIZE);  // the first one of a piece stays: it says which piece is next
    const std::lock_guard lock(mutex);
    std::size_t kept = 0;
    for (std::size_t number = 0; number < left.size(); number++)
        for (Piece* piece = left[number]; piece; piece = piece->next) {
            const std::size_t size = smallest << number;
            if (kept + size <= allBut)
                kept += size;
            else if (size > page)
                madvise(reinterpret_cast<std::byte*>(piece) + page, size - page, MADV_DONTNEED);
        }
}

std::size_t unusedPages() {
    const std::lock_guard lock(mutex);
    return leftBytes;
}

}
