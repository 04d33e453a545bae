#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace eng {

// Memory for pictures: usually some that another picture has left. The system hands out fresh memory in small pages,
// each of which costs more when it is first touched than all work on the pixels that lie on it.
void* takePages(std::size_t bytes);
void givePages(void*, std::size_t bytes) noexcept;
std::size_t unusedPages();             // bytes that wait for the next picture
void returnPages(std::size_t allBut);  // gives the system back what lies on them, but for so many bytes

template <class T> struct PageMemory {
    using value_type = T;
    PageMemory() = default;
    template <class U> PageMemory(const PageMemory<U>&) noexcept {}
    T* allocate(std::size_t count) { return static_cast<T*>(takePages(count * sizeof(T))); }
    void deallocate(T* memory, std::size_t count) noexcept { givePages(memory, count * sizeof(T)); }
    bool operator==(const PageMemory&) const = default;
};
template <class T> using Paged = std::vector<T, PageMemory<T>>;

}
