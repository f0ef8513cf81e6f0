/*
 * Turns a stored fact into display text and keeps its fixed-size postcode. One table with a row
 * for each kind of fact gives the kind's name, the text list it uses and the member that holds the
 * text id. soortTekst, inhoudTekst and hoofdveldVanFeit all depend on it, while addresses and user
 * categories need branches of their own. Ids become words through the text lists of the open tree,
 * so apart from the postcode the record itself holds only numbers.
 */
#include "database/records/clsFeitRecord.h"
#include "database/clsDatabase.h"
#include "database/records/feitveld.h"
#include "dates/clsDatum.h"
#include "platform/nsTekst.h"
#include "services/clsVertaler.h"
#include "storage/clsBestandMetTekstrecords.h"

using namespace Qt::StringLiterals;

namespace
{
QString tekst(eKwistelbestand lijst, std::uint32_t id)
{
    // Id 0 stands for a field that was not filled in, so callers may pass such a field without
    // testing it.
    return Database && id ? Database->tekstlijst(lijst).leesTekst(id) : QString();
}

// By kind: its name, and where the text lies that says what the fact is. An address has several, a category none.
const struct Feitsoort {
    QStringView naam;
    eKwistelbestand lijst;
    // Null for a category makes inhoudTekst empty, and in hoofdveldVanFeit null falls back on
    // `waarde`.
    std::uint32_t ClsFeitRecord::*veld;
} feitsoorten[] = {{u"Adres", kbStraat, nullptr},
                   {u"Beroep", kbBeroep, &ClsFeitRecord::beroep},
                   {u"Religie", kbReligie, &ClsFeitRecord::religie},
                   {u"", kbCategorie, nullptr},
                   {u"Functie", kbFunctie, &ClsFeitRecord::waarde},
                   {u"Heerlijkheid", kbHeerlijkheid, &ClsFeitRecord::waarde},
                   {u"Onderscheiding", kbOnderscheiding, &ClsFeitRecord::waarde},
                   {u"Opleiding", kbOpleiding, &ClsFeitRecord::waarde},
                   {u"Predikaat", kbPredikaat, &ClsFeitRecord::waarde},
                   {u"Titel", kbTitel, &ClsFeitRecord::waarde},
                   {u"Vermelding", kbVermeld, &ClsFeitRecord::waarde}};

const Feitsoort* feitsoort(std::int32_t soort)
{
    // A new record has kind -1, which must give null here instead of an index before the table.
    return soort >= 0 && soort < int(std::size(feitsoorten)) ? &feitsoorten[soort] : nullptr;
}
} // namespace

Feitveld hoofdveldVanFeit(std::int32_t soort)
{
    // This guards the number of rows but not their order, which must follow the values of
    // eFeitsoort.
    static_assert(std::size(feitsoorten) == aantalFeitsoorten);
    // The index is not tested, so the caller must pass a kind from 0 to 10.
    const Feitsoort& gevonden = feitsoorten[soort];
    return {gevonden.lijst, gevonden.veld ? gevonden.veld : &ClsFeitRecord::waarde};
}

QString ClsFeitRecord::postcodeGet() const
{
    // The length stops at 16 bytes, even if a stored field has no zero byte.
    return NsTekst::vanAnsi(QByteArrayView(postcode, qstrnlen(postcode, sizeof postcode)));
}

void ClsFeitRecord::postcodeSet(const QString& text)
{
    // The cut comes after the conversion, because the limit of 15 is in bytes and the last one
    // stays zero.
    const QByteArray bytes = NsTekst::naarAnsi(text).left(sizeof postcode - 1);
    // Clearing first removes the rest of a longer postcode: "99" written over "1234 AB" would
    // otherwise read "9934 AB".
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

QString ClsFeitRecord::soortTekst() const
{
    // The user's own category name is shown untranslated; the table has only an empty name for
    // this kind.
    if (soort == fsOverig)
        return tekst(kbCategorie, waarde);
    const Feitsoort* const gevonden = feitsoort(soort);
    return gevonden ? ClsVertaler::vertaal(gevonden->naam.toString()) : QString();
}

QString ClsFeitRecord::jaarTekst(std::uint32_t datum)
{
    const ClsDatum d(datum);
    return d.kwalificatieSymbool() + (d.isVoorChristus() ? u"-"_s : QString()) + QString::number(d.jaartal());
}

QString ClsFeitRecord::periodeTekst() const
{
    if (!begindatum && !einddatum)
        return {};
    if (!einddatum)
        return ClsVertaler::vertaal(u"vanaf"_s) + u' ' + jaarTekst(begindatum);
    if (!begindatum)
        return ClsVertaler::vertaal(u"tot"_s) + u' ' + jaarTekst(einddatum);
    const ClsDatum begin(begindatum), einde(einddatum);
    // Years 1850 and 1850 give "1850", and 1850 and 1852 give "1850 - 1852". The era is compared
    // too, so equal years on both sides of the era remain a range. In the short form only the
    // begin date's qualification shows.
    if (begin.jaartal() == einde.jaartal() && begin.isVoorChristus() == einde.isVoorChristus())
        return jaarTekst(begindatum);
    return jaarTekst(begindatum) + u" - "_s + jaarTekst(einddatum);
}

QString ClsFeitRecord::inhoudTekst() const
{
    if (soort != fsAdres) {
        const Feitsoort* const gevonden = feitsoort(soort);
        return gevonden && gevonden->veld ? tekst(gevonden->lijst, this->*gevonden->veld) : QString();
    }
    QString adres;
    // The separator depends on what is already there, so an address without a street does not
    // begin with a comma.
    const auto voegToe = [&adres](const QString& deel) {
        if (!adres.isEmpty())
            adres += u", "_s;
        adres += deel;
    };
    if (waarde)
        voegToe(tekst(kbStraat, waarde));
    if (const QString postcodetekst = postcodeGet(); !postcodetekst.isEmpty())
        voegToe(postcodetekst);
    if (plaats)
        voegToe(tekst(kbPlaats, plaats));
    if (land)
        voegToe(tekst(kbLand, land));
    return adres;
}

QString ClsFeitRecord::bronTekst() const
{
    return tekst(kbBron, bron);
}

QString ClsFeitRecord::notitieTekst() const
{
    return tekst(kbNotitie, notitie);
}
