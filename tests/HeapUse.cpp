/*
 * Replaces the global new and delete by malloc and free and counts the calls for each thread, so a
 * test can compare the count before and after some work.
 */
#include "HeapUse.h"

#include <cstdlib>
#include <new>

namespace
{
thread_local int t_uses = 0;
}

int Tornik::Tests::HeapUse()
{
    return t_uses;
}

void* operator new(std::size_t size)
{
    ++t_uses;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
// Libraries ask like this, and give back with the same delete.
void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    ++t_uses;
    return std::malloc(size);
}
void operator delete(void* memory) noexcept
{
    // Null counts too.
    ++t_uses;
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept
{
    ++t_uses;
    std::free(memory);
}
