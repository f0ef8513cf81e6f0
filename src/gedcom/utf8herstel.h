#pragma once
#include <QByteArray>
#include <cstdint>
#include <vector>

// Makes sound UTF-8 of the bytes of a GEDCOM file that is so but for some damage. A letter that was cut over two lines
// is put together on the first; any other bad byte becomes U+FFFD. Answers the lines that had one, from 1. A file in
// another encoding stays as it is.
std::vector<std::uint32_t> herstelUtf8(QByteArray& bytes);
