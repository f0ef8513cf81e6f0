#include "clsGedcom.h"
#include "database/materiaalbestanden.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "platform/bestandssysteem.h"
#include "platform/nsTekst.h"
#include <QDir>

using namespace Qt::StringLiterals;

namespace
{
constexpr int grootsteDiepte = 50; // of records that point at records

void voegWoordenToe(QString& text, const QString& woorden)
{
    const QString nieuw = NsTekst::trim(woorden);
    if (nieuw == text || nieuw.startsWith(text + u"\r\n"_s)) // the title of a source may be the first line of its text
        text.clear();
    if (!text.isEmpty() && !nieuw.isEmpty())
        text += u' ';
    text += nieuw;
}

eMateriaaltype materiaaltype(const QString& form)
{
    static const QHash<QString, eMateriaaltype> soorten = {
        {u"bmp"_s, mtFoto},   {u"jpg"_s, mtFoto},  {u"jpeg"_s, mtFoto}, {u"png"_s, mtFoto},
        {u"wav"_s, mtGeluid}, {u"avi"_s, mtVideo}, {u"mpe"_s, mtVideo}};
    return soorten.value(form.toLower(), mtOnbepaald);
}
} // namespace

// The text of the record that the current line points at. Each record is read once.
QString ClsGedcom::leesRecordtekst(Tekstsoort soort)
{
    const ClsGedcomXreference* record = zoekRecord({gtNoterecord, gtSourrecord});
    if (!record)
        return {};
    auto& teksten = recordteksten[soort];
    const auto [gelezen, isNieuw] = teksten.try_emplace(record->regel);
    if (!isNieuw || diepte >= grootsteDiepte)
        return begrens(gelezen->second, true);
    const std::uint32_t terug = volgendeIndex(), kop = record->regel;
    gaNaar(kop);
    ++diepte;
    QString text;
    if (volgendeRegel())
        text = soort == notitietekst ? leesNotitie() : leesBron();
    --diepte;
    gaNaar(terug);
    vastgehouden += text.size();
    return begrens(teksten[kop] = text, false);
}

// Records that each point twice at the next one double a text without end, and every person who points at a long text
// and adds a word gets a copy of his own. So a file may grow to a multiple of its size; after that a pointer at a text
// that the tree has already gives only its beginning.
QString ClsGedcom::begrens(const QString& text, bool isHerhaling)
{
    constexpr qsizetype beginlengte = 100;
    const bool past = vastgehouden + opgehaald + text.size() <= toegestaneGroei();
    if (past || text.size() <= beginlengte || (!isHerhaling && text.size() <= qsizetype(tekstlengte()))) {
        opgehaald += text.size();
        return text;
    }
    if (!std::exchange(inkortenGemeld, true))
        log(u"Regel %1: notities en bronnen worden zo vaak herhaald dat de stamboom te groot zou worden. Verdere "
            u"herhalingen zijn ingekort."_s.arg(regel().regelnummer),
            true);
    return text.left(text[beginlengte].isLowSurrogate() ? beginlengte - 1 : beginlengte) + u"..."_s;
}

QString ClsGedcom::leesNotitie()
{
    const std::uint32_t niveau = regel().niveau;
    QString text = regel().wijzer.isEmpty() ? regel().waarde : leesRecordtekst(notitietekst);
    QString bronnen;
    while (volgendeOnder(niveau)) {
        switch (regel().tag) {
        case gtNOTE:
        case gtTEXT:
            text += regel().wijzer.isEmpty() ? regel().waarde : leesRecordtekst(notitietekst);
            break;
        case gtCONT: // behind a source of the note
            text += u"\r\n"_s + regel().waarde;
            break;
        case gtCONC:
            text += regel().waarde;
            break;
        case gtSOUR:
            voegRegelToe(bronnen, leesBron(), label(u"Bron"_s));
            break;
        case gtCHAN:
        case gtRIN:
        case gtREFN:
            slaRegelOver();
            break;
        default:
            meldOnbekend(text, gtNOTE);
        }
        controleerLengte(text.size());
    }
    voegRegelToe(text, bronnen);
    verwijderOpmaakmerken(text);
    return text;
}

QString ClsGedcom::leesBron()
{
    const std::uint32_t niveau = regel().niveau;
    QString text = regel().wijzer.isEmpty() ? NsTekst::trim(regel().waarde) : leesRecordtekst(brontekst);
    while (volgendeOnder(niveau)) {
        switch (regel().tag) {
        case gtPAGE:
        case gtABBR:
        case gtAUTH:
        case gtNAME:
        case gtPUBL:
        case gtREFN:
        case gtTEXT:
        case gtTITL:
            voegWoordenToe(text, regel().waarde);
            break;
        case gtNOTE:
            voegWoordenToe(text, leesNotitie());
            break;
        case gtCHAN:
        case gtRIN:
            slaRegelOver();
            break;
        default: // some only hold others together
            if (!regel().waarde.isEmpty() || !regel().wijzer.isEmpty())
                meldOnbekend(text, gtSOUR);
        }
        controleerLengte(text.size());
    }
    return text;
}

// ---- pictures and other media

// The tree needs the full path of a file that came along.
QString ClsGedcom::bestandVan(const QString& genoemd) const
{
    const QString naast = QDir::cleanPath(map + Bestandssysteem::metSchuineStrepen(genoemd));
    const bool kwamMee = !map.isEmpty() && !genoemd.startsWith(u'/') && Bestandssysteem::bestaat(naast) &&
                         Bestandssysteem::ligtIn(naast, map);
    return kwamMee ? naast : genoemd;
}

// The files of an OBJE line, or of the record it points at. One line can have several files.
std::vector<ClsGedcom::Materiaal> ClsGedcom::leesObje()
{
    const std::uint32_t niveau = regel().niveau, nummer = regel().regelnummer;
    bool isGemeld = !regel().wijzer.isEmpty(); // why there is no file: the record that is named tells it
    Materiaal leeg;
    leeg.record.publiceren = regel().tag != gt_OBJE;
    std::vector<Materiaal> uit = leesObjerecord();
    if (uit.empty())
        uit.push_back(leeg);

    ClsTekstlijst& teksten = stamboom->materiaalteksten;
    QString onbekend;
    while (volgendeOnder(niveau)) {
        Materiaal& item = uit.back();
        switch (regel().tag) {
        case gtFILE: {
            const QString bestand = bestandVan(regel().waarde);
            if (bestand.isEmpty())
                break;
            if (magKoppelen && !magKoppelen(bestand)) {
                log(u"Regel %1: niet gekoppeld: %2"_s.arg(regel().regelnummer).arg(regel().waarde), true);
                isGemeld = true;
                break;
            }
            if (item.record.pad) {
                uit.push_back(leeg);
                uit.back().record.publiceren = uit.front().record.publiceren;
            }
            bewaar(teksten, bestand);
            uit.back().record.pad = bewaarMateriaalpad(teksten, bestand);
            uit.back().record.id = materiaalIdVoor(*stamboom, uit.back().record.pad);
            break;
        }
        case gtTITL: // an earlier title or note stays in the description, below this one
            if (const std::uint32_t titel = bewaar(teksten, regel().waarde)) {
                item.record.omschrijving = titel;
                item.omschrijving = voegMateriaaltekstToe(titel, teksten.leesTekst(item.omschrijving));
            }
            break;
        case gtFORM:
            item.record.type = materiaaltype(regel().waarde);
            break;
        case gtNOTE:
            item.omschrijving = voegMateriaaltekstToe(item.omschrijving, leesNotitie());
            break;
        case gt_PRIVATE:
            item.record.publiceren = 0;
            break;
        case gt_TITLAS:
            zetSorteertekst(teksten, item.record.omschrijving);
            break;
        case gt_ORDER:
            if (const auto volgorde = leesGetal())
                item.volgorde = *volgorde;
            break;
        case gt_PARTNER:
            if (const auto* persoon = regel().wijzer.isEmpty() ? nullptr : zoekRecord({gtIndirecord}))
                item.partner = persoon->id;
            break;
        case gtCHAN:
        case gtRIN:
        case gtREFN:
            slaRegelOver();
            break;
        default:
            meldOnbekend(onbekend, gtOBJE);
        }
    }
    if (uit.front().record.pad == 0) {
        if (!isGemeld)
            log(u"Regel %1: materiaal zonder bestandsnaam"_s.arg(nummer), true);
        uit.erase(uit.begin());
    }
    return uit;
}

void ClsGedcom::verwerkObje(Persoon& persoon)
{
    for (Materiaal& materiaal : leesObje()) {
        materiaal.volgorde = materiaal.volgorde.value_or(persoon.aantalMateriaal);
        ++persoon.aantalMateriaal;
        koppelMateriaal(persoon.id(), materiaal, fgPersoon, persoon.id());
    }
}

void ClsGedcom::verwerkGebeurtenisObje(const Persoon& persoon, eFotogebeurtenis itemcode)
{
    for (const Materiaal& materiaal : leesObje())
        koppelMateriaal(persoon.id(), materiaal, itemcode, persoon.id());
}

// A single parent has no relation that the item could belong to.
void ClsGedcom::verwerkRelatieObje(const Relatie& relatie, eFotogebeurtenis itemcode)
{
    const std::array<std::uint32_t, 2> ouders = partners[relatie.record.relatieId];
    for (const Materiaal& materiaal : leesObje()) {
        const std::uint32_t eigenaar = materiaal.partner ? materiaal.partner : ouders[0] ? ouders[0] : ouders[1];
        if (relatie.isCompleet())
            koppelMateriaal(eigenaar, materiaal, itemcode, relatie.record.relatieId);
        else if (eigenaar)
            koppelMateriaal(eigenaar, materiaal, fgPersoon, eigenaar);
    }
}

// Lines that the description has already are not repeated.
std::uint32_t ClsGedcom::voegMateriaaltekstToe(std::uint32_t omschrijving, const QString& text)
{
    const auto alsRegels = [](const QString& regels) -> QString { return u"\r\n"_s + regels + u"\r\n"_s; };
    QString samen = stamboom->materiaalteksten.leesTekst(omschrijving);
    if (text.isEmpty() || alsRegels(samen).contains(alsRegels(text)))
        return omschrijving;
    if (alsRegels(text).contains(alsRegels(samen)))
        samen.clear();
    voegRegelToe(samen, text);
    return bewaar(stamboom->materiaalteksten, samen);
}

void ClsGedcom::koppelMateriaal(std::uint32_t persoonId, const Materiaal& materiaal, eFotogebeurtenis itemcode,
                                std::uint32_t itemId)
{
    ClsDatabase& boom = *stamboom;
    ClsMateriaalJoinRecord koppeling;
    const std::uint32_t materiaalId = materiaal.record.id;
    const bool bestaat =
        boom.materiaalkoppelingen.zoekJoinrecord(persoonId, itemPersoon, materiaalId, itemMateriaal, koppeling);
    // A person has an item once. What it belongs to is told by the event, the rest by the person's own line.
    if (!bestaat || itemcode != fgPersoon) {
        koppeling.MateriaalGebeurtenis = itemcode;
        koppeling.GebeurtenisId = itemId;
    }
    if (!bestaat || itemcode == fgPersoon) {
        koppeling.Volgorde = materiaal.volgorde.value_or(0);
        koppeling.publiceren = materiaal.record.publiceren;
    }
    koppeling.omschrijving =
        materiaal.omschrijving
            ? voegMateriaaltekstToe(materiaal.omschrijving, boom.materiaalteksten.leesTekst(koppeling.omschrijving))
            : koppeling.omschrijving;
    if (!bestaat && !materiaal.volgorde)
        overigMateriaal[persoonId].push_back(materiaalId);
    else if (bestaat && materiaal.volgorde && itemcode == fgPersoon)
        std::erase(overigMateriaal[persoonId], materiaalId);
    if (!bestaat) {
        houdVast(sizeof koppeling / sizeof(char16_t));
        boom.voegMateriaalToe(persoonId, itemPersoon, materiaal.record, koppeling, false);
        return;
    }
    boom.materiaalkoppelingen.wijzigJoinrecord(koppeling);
    ClsMateriaalRecord item = materiaal.record;
    item.recordnummer = boom.materiaallijst.geefKopie(materiaalId).recordnummer;
    if (itemcode == fgPersoon && isNieuw(boom.materiaalteksten, materiaal.record.pad) &&
        !(item == boom.materiaallijst.geefKopie(materiaalId)) && boom.materiaal.Write(item, item.recordnummer, true))
        boom.materiaallijst.plaats(item);
}

// They follow the person's own media, in the order of the file.
void ClsGedcom::nummerOverigMateriaal(std::uint32_t persoonId)
{
    const auto overig = overigMateriaal.extract(persoonId);
    if (overig.empty())
        return;
    const std::vector<std::uint32_t>& ids = overig.mapped();
    const auto rang = [&ids](const ClsMateriaalJoinRecord& koppeling) {
        return std::uint32_t(std::find(ids.begin(), ids.end(), koppeling.id2) - ids.begin());
    };
    std::vector<ClsMateriaalJoinRecord> eigen;
    stamboom->materiaalkoppelingen.leesKoppelingen(persoonId, itemPersoon, eigen);
    std::uint32_t eersteVrije = 0;
    for (const ClsMateriaalJoinRecord& koppeling : eigen)
        if (rang(koppeling) == ids.size())
            eersteVrije = std::max(eersteVrije, koppeling.Volgorde + 1);
    for (ClsMateriaalJoinRecord& koppeling : eigen) {
        if (rang(koppeling) == ids.size())
            continue;
        koppeling.Volgorde = eersteVrije + rang(koppeling);
        stamboom->materiaalkoppelingen.wijzigJoinrecord(koppeling);
    }
}

// The items of the record that the current line points at, if it does. Each record is read once.
std::vector<ClsGedcom::Materiaal> ClsGedcom::leesObjerecord()
{
    const ClsGedcomXreference* record = regel().wijzer.isEmpty() ? nullptr : zoekRecord({gtObjerecord});
    if (!record)
        return {};
    const std::uint32_t kop = record->regel;
    if (recordmateriaal.try_emplace(kop).second && diepte < grootsteDiepte) {
        const std::uint32_t terug = volgendeIndex();
        gaNaar(kop);
        ++diepte;
        if (volgendeRegel())
            recordmateriaal[kop] = leesObje();
        --diepte;
        gaNaar(terug);
    }
    return recordmateriaal[kop];
}
