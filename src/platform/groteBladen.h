#pragma once
#include <cstddef>

// For a large buffer that is about to be filled: the system then gives its memory in pages of 2 MB in place of 4 KB. An
// import spent half its time on waiting for those small pages.
void vraagGroteBladen(const void* buffer, std::size_t bytes);
