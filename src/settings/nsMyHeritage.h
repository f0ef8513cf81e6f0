#pragma once
#include <QString>

// What tells MyHeritage who asks.
namespace NsMyHeritage
{
QString partnerSleutel();         // of the program, 32 hexadecimal digits; a setting
QString geefMyHeritageTaalcode(); // of the interface, "NL" when MyHeritage does not know it
} // namespace NsMyHeritage
