#include "database/records/clsConditieRecord.h"
#include "platform/nsTekst.h"

QString ClsConditieData::waardeTekst() const
{
    return NsTekst::vanTekens(tekst, maximumTekst);
}

void ClsConditieData::waardeTekstSet(const QString& text)
{
    std::fill(std::begin(tekst), std::end(tekst), u'\0');
    std::copy_n(reinterpret_cast<const char16_t*>(text.utf16()), std::min<qsizetype>(text.size(), maximumTekst), tekst);
}
