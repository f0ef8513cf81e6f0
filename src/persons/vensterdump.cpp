/*
 * Turns the person on show into lines of text: the media, then the links, then a block for each
 * link with the links of the person at its other end. That is one step deep without a check for
 * repeats, so whoever is linked twice gets two blocks. Subtypes and types that the word lists lack
 * give empty words, not errors.
 */
#include "vensterdump.h"
#include "clsPersoonHoofdvenster.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "services/nsKwistel.h"
#include "storage/clsBestandMetTekstrecords.h"

using namespace Qt::StringLiterals;

namespace
{
constexpr int kolombreedte = 20, regellengte = 80;

// Pads but never cuts. The longest kind of link, GETUIGE REGISTRATIE, has 19 characters, which
// leaves one space before the number.
QString kolom(const QString& text)
{
    return text.leftJustified(kolombreedte);
}

QString soortEnId(const ClsKoppelingRecord& koppeling)
{
    // The type is the position in this list, so the order must follow the numbers of the types: 3
    // gives KIND.
    static const QStringList soorten =
        u"<GEEN>,PARTNER,OUDER,KIND,VADER,MOEDER,GEZIN,GETUIGE HUWELIJK,GETUIGE REGISTRATIE,GETUIGE GEBOORTE,"
        "GETUIGE OVERLIJDEN,GETUIGE DOOP,GETUIGE BEGRAFENIS,ALS GETUIGE HUW,ALS GETUIGE REG,ALS GETUIGE GEB,"
        "ALS GETUIGE OVL,ALS GETUIGE DOOP,ALS GETUIGE BGR"_s.split(u',');
    return kolom(soorten.value(koppeling.type)) + QString::number(koppeling.id2);
}

QString relatie(const ClsKoppelingRecord& koppeling, bool metRelatievorm)
{
    // The type decides what a subtype means: 1 is ADOPTIE for a child, but KERKELIJK for a witness
    // of a marriage. With other types the list stays empty and only the relation id is written.
    QStringList subsoorten;
    if (koppeling.type == ktPartner && metRelatievorm)
        subsoorten = {u", HUWELIJK"_s, u", GEREGISTREERD"_s, u", SAMENWONEN"_s, u", OVERIG"_s, u", GEEN"_s};
    else if (koppeling.type == ktOuder || koppeling.type == ktKind)
        subsoorten = {u", BIOLOGISCH"_s, u", ADOPTIE"_s, u", PLEEG"_s, u", STIEF"_s, u", WETTIG"_s};
    else if (koppeling.type == ktGetuigeHuwelijk || koppeling.type == ktHuwelijkGetuigd)
        subsoorten = {u", BURGERLIJK"_s, u", KERKELIJK"_s};
    return u", RELATIE ID %1"_s.arg(koppeling.relatieId) + subsoorten.value(koppeling.subsoort);
}

QStringList dumpKoppelingen(const ClsDatabase& stamboom, std::uint32_t id)
{
    QStringList regels = {QString(regellengte, u'-'), kolom(u"Persoon"_s) + QString::number(id)};
    for (const ClsKoppelingRecord& koppeling : stamboom.koppelingenVan(id))
        regels << soortEnId(koppeling) + relatie(koppeling, false);
    return regels;
}

QStringList dumpMateriaal(const ClsDatabase& stamboom, const ClsPersoonHoofdvenster& getoond)
{
    // The id stands before the text, so the reference can be seen even when its text is empty.
    const auto tekst = [&](std::uint32_t id) { return u"[%1] "_s.arg(id) + stamboom.materiaalteksten.leesTekst(id); };
    QStringList regels = {u"Materiaal"_s, u"---------"_s, u"Huidige: %1"_s.arg(getoond.fotoIndex)};
    for (const ClsMateriaalHoofdvenster& materiaal : getoond.materiaal)
        regels << u"Volgorde: %1"_s.arg(materiaal.Volgorde) << u"Path: "_s + tekst(materiaal.pad)
               << u"Omschrijving: "_s + tekst(materiaal.omschrijving)
               << u"MateriaalGebeurtenis: %1"_s.arg(materiaal.MateriaalGebeurtenis)
               << u"GebeurtenisId: %1"_s.arg(materiaal.GebeurtenisId);
    return regels;
}

bool isPrivacygevoelig(const ClsDatabase& stamboom, ClsPersoon persoon)
{
    // Needs a name: a temporary would be gone before magPubliceren is called.
    const Privacystatus::Wacht filter(pfsToepassen);
    return !stamboom.magPubliceren(persoon, false);
}
} // namespace

QStringList dumpVenster(const ClsDatabase& stamboom, const ClsPersoonHoofdvenster& getoond)
{
    // Looks before it fetches, so a link to an id that the list lacks still gets its line.
    const auto naam = [&](std::uint32_t id) {
        return stamboom.personenlijst.bevat(id) ? u" (%1)"_s.arg(stamboom.naamVanPersoon(stamboom.geefPersoon(id)))
                                                : u" (niet gevonden)"_s;
    };
    const QString dubbeleLijn(regellengte, u'=');
    const std::uint32_t id = getoond.persoonId;
    QStringList regels = dumpMateriaal(stamboom, getoond);
    regels << QString() << QString() << dubbeleLijn << kolom(u"KOPPELINGEN"_s) + QString::number(id) + naam(id)
           << kolom(u"record"_s) + QString::number(getoond.persoon.geefRecordnummer())
           << (isPrivacygevoelig(stamboom, getoond.persoon) ? u"Privacygevoelig"_s : u"Niet privacygevoelig"_s)
           << dumpKoppelingen(stamboom, id);
    // Only here does a partner link name its form; dumpKoppelingen leaves it out.
    for (const ClsKoppelingRecord& koppeling : stamboom.koppelingenVan(id))
        regels << QString() << dubbeleLijn << soortEnId(koppeling) + naam(koppeling.id2) + relatie(koppeling, true)
               << dumpKoppelingen(stamboom, koppeling.id2);
    return regels;
}
