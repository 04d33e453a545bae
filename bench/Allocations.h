#pragma once

#include <atomic>
#include <cstdlib>
#include <new>

// Counts what a program asks for memory. Weak, so that several of its source files may include this.
inline std::atomic<long> allocations;
[[gnu::weak]] void* operator new(std::size_t size) {
    allocations++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::weak]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::weak]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
