#pragma once
#include <cstddef>
#include <future>

// For a large buffer that is about to be filled: the system then gives its memory in pages of 2 MB in place of 4 KB,
// which costs a large import much less time.
void vraagGroteBladen(const void* buffer, std::size_t bytes);

// The same for one that is filled to its end. The system clears each page at its first use, which takes longer than
// filling it: here all processors do that at once.
void maakGroteBladen(const void* buffer, std::size_t bytes);

// The same for the many small blocks that a job on the main thread allocates while this lives. `bytes` is about what
// they take together.
class GroteBladenVoorBlokken
{
public:
    explicit GroteBladenVoorBlokken(std::size_t bytes);
    ~GroteBladenVoorBlokken();
    GroteBladenVoorBlokken(const GroteBladenVoorBlokken&) = delete;
    GroteBladenVoorBlokken& operator=(const GroteBladenVoorBlokken&) = delete;

private:
    std::future<void> vooruit; // clears memory that the job is about to use
};
