#pragma once
#include <cstddef>

// For a large buffer that is about to be filled: the system then gives its memory in pages of 2 MB in place of 4 KB,
// which costs a large import much less time.
void vraagGroteBladen(const void* buffer, std::size_t bytes);
