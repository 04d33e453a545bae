#pragma once

#include <atomic>
#include <cstdlib>
#include <new>

// Counts what a program asks for memory. Include it in one source file of a program only; the others read it by
//   extern std::atomic<long> allocations;
std::atomic<long> allocations;
void* operator new(std::size_t size) {
    allocations++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
