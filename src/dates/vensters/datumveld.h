#pragma once
#include <cstdint>

class QLineEdit;

// The date that the user typed in this field, 0 when it is empty. Raises EConvertError as leesGetypteDatum does; the
// cursor then stands in the field, with its text to be corrected.
std::uint32_t leesDatumveld(QLineEdit* veld);
