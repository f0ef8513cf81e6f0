#include "database/records/clsFeitRecord.h"
#include "platform/nsTekst.h"

QString ClsFeitRecord::postcodeGet() const
{
    return NsTekst::vanAnsi(QByteArrayView(postcode, qstrnlen(postcode, sizeof postcode)));
}

void ClsFeitRecord::postcodeSet(const QString& text)
{
    const QByteArray bytes = NsTekst::naarAnsi(text).left(sizeof postcode - 1);
    std::fill(std::begin(postcode), std::end(postcode), '\0');
    std::copy(bytes.begin(), bytes.end(), postcode);
}

bool ClsFeitRecord::operator==(const ClsFeitRecord& ander) const
{
    return id == ander.id && soort == ander.soort && begindatum == ander.begindatum &&
           qstrncmp(postcode, ander.postcode, sizeof postcode) == 0 && recordnummer == ander.recordnummer &&
           einddatum == ander.einddatum && bron == ander.bron && waarde == ander.waarde && plaats == ander.plaats &&
           land == ander.land && beroep == ander.beroep && religie == ander.religie && notitie == ander.notitie;
}

bool ClsFeitRecord::isAdresBeroepReligieHeerlijkheidOfOpleiding() const
{
    return soort == fsAdres || soort == fsBeroep || soort == fsReligie || soort == fsHeerlijkheid ||
           soort == fsOpleiding;
}
