/*
 * Works out what a person in memory shows and sorts by: the place relative to the reference
 * person, words for birth, death and burial, and substitute dates. The kind of number is derived
 * from two sources, the plain number and the first numbering, and both setters recompute it. Once
 * the first numbering is filled in, it takes precedence over the link and the kinship word set
 * from outside. Dates are packed values in which 0 means not given.
 */
#include "database/records/clsPersoon.h"
#include "dates/clsDatumEnTijd.h"
#include "kinship/clsVerwantschapsBeschrijvingsLijst.h"

void ClsPersoon::zetNummer(std::int64_t nieuw)
{
    nummer = nieuw;
    bepaalNummerSoort();
}

void ClsPersoon::zetNummering(const StructPersoonNummering& eerste, const StructPersoonNummering& tweede)
{
    nummering[0] = eerste;
    nummering[1] = tweede;
    bepaalNummerSoort();
}

void ClsPersoon::wisNummering()
{
    // The numberings go first, because zetNummer derives the kind from them as well; in the other
    // order the old kind would survive.
    nummering[0] = nummering[1] = {};
    zetNummer(0);
}

void ClsPersoon::bepaalNummerSoort()
{
    // Either source is enough, and the reference person is tested first. Numbers 4 and 1 make an
    // ancestor, 1 and 2 a descendant. With 2 and 2, a shared father, neither side is 1, so only
    // `nummer` can still decide, and at 0 the kind is nsGeen.
    const std::uint64_t p = nummering[0].primair, s = nummering[0].secundair;
    if ((p == 1 && s == 1) || nummer == -1)
        soort = nsReferentiepersoon;
    else if ((p > 1 && s == 1) || nummer < -1)
        soort = nsVoorouder;
    else if ((p == 1 && s > 1) || nummer > 0)
        soort = nsNakomeling;
    else
        soort = nsGeen;
}

int ClsPersoon::koppelingSoort() const
{
    return nummering[0].primair ? 0 : link.typeGet();
}

std::uint32_t ClsPersoon::zekerheid() const
{
    return nummering[0].primair ? nummering[0].zekerheid : link.betrouwbaarheid;
}

QString ClsPersoon::verwantschapTekst(bool vlag, bool lang, int extra) const
{
    const StructPersoonNummering& eerste = nummering[0];
    if (eerste.primair == 0)
        return verwantschapswoord;
    // A second numbering sets the flag even when the caller did not ask for it.
    return ClsVerwantschapsBeschrijvingsLijst::omschrijving(
        eerste.primair, eerste.secundair, geslachtGet(), vlag || nummering[1].primair != 0,
        lang ? ClsVerwantschapsBeschrijvingsLijst::mdKortEnLang : ClsVerwantschapsBeschrijvingsLijst::mdKort,
        extra != 0);
}

QString ClsPersoon::geboorteWoord() const
{
    if (levenloosGeborenGet())
        return QStringLiteral("levenloos geboren");
    if (geboortedatumGet())
        return QStringLiteral("geboren");
    return doopdatumGet() ? QStringLiteral("gedoopt") : QString();
}

QString ClsPersoon::overlijdensWoord() const
{
    // With a birth date the stillbirth is left to geboorteWoord, and this goes on to the death or
    // burial date.
    if (levenloosGeborenGet() && !geboortedatumGet())
        return QStringLiteral("levenloos geboren");
    return overlijdensdatumGet() ? QStringLiteral("overleden") : begrafenisWoord();
}

QString ClsPersoon::begrafenisWoord() const
{
    // The stored burial type is the index, so the order of these words is fixed.
    static const QString woorden[] = {QStringLiteral("gecremeerd"), QStringLiteral("begraven"),
                                      QStringLiteral("ter beschikking aan de wetenschap gesteld"),
                                      QStringLiteral("vermist"), QStringLiteral("onbekend")};
    const unsigned type = begrafenistypeGet();
    // A type beyond the five words gives an empty text, as does a missing burial date.
    return begrafenisdatumGet() && type < std::size(woorden) ? woorden[type] : QString();
}

namespace
{
// The order of the arguments is the priority; the earliest date does not win.
std::uint32_t eersteGegeven(std::initializer_list<std::uint32_t> datums)
{
    const auto gevonden = std::find_if(datums.begin(), datums.end(), [](std::uint32_t datum) { return datum != 0; });
    return gevonden == datums.end() ? 0 : *gevonden;
}
} // namespace

std::uint32_t ClsPersoon::geboortedatumOfVervanger() const
{
    const bool levenloos = levenloosGeborenGet();
    // Death and burial stand in for birth only after a stillbirth; otherwise they enter as 0 and
    // are skipped.
    return eersteGegeven({geboortedatumGet(), doopdatumGet(), levenloos ? overlijdensdatumGet() : 0,
                          levenloos ? begrafenisdatumGet() : 0});
}

std::uint32_t ClsPersoon::overlijdensdatumOfVervanger() const
{
    return eersteGegeven({overlijdensdatumGet(), begrafenisdatumGet()});
}

std::uint32_t ClsPersoon::geboortevolgorde() const
{
    // The shielded date comes last, so it counts only when no date that may be shown is there.
    return eersteGegeven({geboortedatumOfVervanger(), afgeschermdeGeboorte});
}

std::uint32_t ClsPersoon::doopvolgorde() const
{
    return eersteGegeven({doopdatumGet(), geboortevolgorde()});
}

std::uint32_t ClsPersoon::overlijdensvolgorde() const
{
    return eersteGegeven({overlijdensdatumOfVervanger(), afgeschermdOverlijden});
}

void ClsPersoon::afgeschermdeDatumsSet(std::uint32_t geboorte, std::uint32_t overlijden)
{
    afgeschermdeGeboorte = geboorte;
    afgeschermdOverlijden = overlijden;
}

ClsDatumEnTijd ClsPersoon::wijzigingsstempel() const
{
    // Date and time come from the same event, so a change date is never paired with a creation
    // time.
    if (wijzigingsdatumGet())
        return {wijzigingsdatumGet(), wijzigingstijdGet()};
    return {aanmaakdatumGet(), aanmaaktijdGet()};
}
