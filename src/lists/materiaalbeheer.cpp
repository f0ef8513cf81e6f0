/*
 * Manages the pictures and other files that are linked to the persons of a tree. An item stands
 * for one stored path, and a link joins it to an owner, with its own order, description,
 * publication flag and event; several links may share an item, so a change has to go to the link,
 * the item or both. Linking brings a file into the media folder, stores its path and renumbers the
 * list of the person. When the media folder has moved along with the tree, the settings and the
 * stored paths are made to follow. Writes of links are checked afterwards with `isBewaard`, which
 * tells the user about a failure.
 */
#include "materiaalbeheer.h"
#include "database/boomsignalen.h"
#include "database/eigenMappen.h"
#include "database/itemfamilie.h"
#include "database/materiaalbestanden.h"
#include "database/nsEigenschappen.h"
#include "database/onlineWachtrij.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "platform/bestandssysteem.h"
#include "platform/metreden.h"
#include "platform/neerleggen.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "storage/nsDeelbestanden.h"
#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace Materiaalbeheer
{
// Calls `nieuw` with each stored path; an empty answer leaves the item alone. The changed items
// are gathered as copies first, so that the list is not written to while it is being walked.
bool wijzigPaden(ClsDatabase& boom, const std::function<QString(const QString&)>& nieuw)
{
    std::vector<ClsMateriaalRecord> anders;
    for (const ClsMateriaalRecord* item : boom.materiaallijst)
        if (const QString pad = nieuw(boom.materiaalteksten.leesTekst(item->pad)); !pad.isEmpty()) {
            anders.push_back(*item);
            anders.back().pad = bewaarMateriaalpad(boom.materiaalteksten, pad);
        }
    // Stops at the first item that fails: those before it have been written, those after it have
    // not. A path id of 0 means that the path could not be stored. Without changes the answer is
    // true.
    return std::all_of(anders.begin(), anders.end(), [&](const ClsMateriaalRecord& item) {
        return item.pad != 0 && boom.schrijfMateriaal(item) != 0;
    });
}

namespace
{
// Ends in a separator, so that a test on the beginning of a path does not take "fotos2" for a part
// of "fotos".
QString materiaalmap()
{
    return NsBestand::metScheider(materiaalpad(u"."_s));
}

eMateriaaltype typeVan(const QString& pad)
{
    static const QHash<QString, eMateriaaltype> typen = {
        {u".avi"_s, mtVideo}, {u".mpe"_s, mtVideo}, {u".wav"_s, mtGeluid}, {u".bmp"_s, mtFoto},
        {u".gif"_s, mtFoto},  {u".jpg"_s, mtFoto},  {u".jpeg"_s, mtFoto},  {u".png"_s, mtFoto},
        {u".tif"_s, mtFoto},  {u".tiff"_s, mtFoto}, {u".webp"_s, mtFoto}};
    // The keys are in lower case and have the dot, so the extension is looked up that way. An
    // unknown one gives `mtOverig`.
    return typen.value(NsBestand::extensieUitPad(pad).toLower(), mtOverig);
}

std::vector<ClsMateriaalHoofdvenster> materiaalVan(const ClsDatabase& boom, std::uint32_t persoonId)
{
    std::vector<ClsMateriaalHoofdvenster> lijst;
    boom.leesMateriaal(persoonId, itemPersoon, lijst);
    return lijst;
}

std::vector<ClsMateriaalJoinRecord> koppelingenVan(const ClsDatabase& boom, std::uint32_t materiaalId)
{
    return eigenaarsVan(boom.materiaalkoppelingen, materiaalId, itemMateriaal);
}

// Looks at the state of the whole link file, not at one write. That lets the callers write several
// links and report a failure once.
bool isBewaard(const ClsDatabase& boom)
{
    if (boom.materiaalkoppelingen.isBewaard())
        return true;
    toonFout(metReden(vertaald(u"Kwistel kan record niet schrijven"), boom.materiaalkoppelingen.schrijffout()));
    return false;
}

// A link is always written whole, so it is read first.
template <class T>
bool zetInKoppeling(ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t materiaalId,
                    T ClsMateriaalJoinRecord::*veld, std::type_identity_t<T> waarde)
{
    // The type follows from the field alone; the value is converted to it. Without such a link
    // nothing is written and the answer is false.
    ClsMateriaalJoinRecord koppeling;
    if (!boom.materiaalkoppelingen.zoekJoinrecord(persoonId, itemPersoon, materiaalId, itemMateriaal, koppeling))
        return false;
    // An equal value needs no writing, unless an earlier write failed: then the link is written
    // anyway, which gives it another chance.
    if (koppeling.*veld == waarde && boom.materiaalkoppelingen.isBewaard())
        return true;
    koppeling.*veld = waarde;
    return boom.materiaalkoppelingen.wijzigJoinrecord(koppeling);
}

void nummer(ClsDatabase& boom, std::uint32_t persoonId, const std::vector<ClsMateriaalHoofdvenster>& lijst)
{
    {
        // Bundles the writes of all links. The block ends before `isBewaard` is asked, so the
        // bundle is closed by then. Each link gets its index in `lijst` as its order, and links
        // that already have it are skipped.
        const ClsIndexbestand::Bundel samen(boom.materiaalkoppelingen);
        for (std::uint32_t i = 0; i < lijst.size(); ++i)
            zetInKoppeling(boom, persoonId, lijst[i].id, &ClsMateriaalJoinRecord::Volgorde, i);
    }
    isBewaard(boom);
}

bool isAlGekoppeld(const ClsDatabase& boom, std::uint32_t persoonId, const QString& pad)
{
    const std::vector<ClsMateriaalHoofdvenster> lijst = materiaalVan(boom, persoonId);
    // Compares the files themselves and not the stored texts, so another way of writing the same
    // path is recognised too.
    return std::any_of(lijst.begin(), lijst.end(), [&](const ClsMateriaalHoofdvenster& item) {
        return Bestandssysteem::zelfdeBestand(materiaalpad(boom.materiaalteksten.leesTekst(item.pad)), pad);
    });
}

// A picture whose file is gone keeps its name: whoever has it would get the next picture that is called so.
bool isVanVermist(const ClsDatabase& boom, const QString& plek)
{
    // True means that the place is taken although no file stands there. A place with a file is
    // left to others to judge.
    if (Bestandssysteem::bestaat(plek))
        return false;
    const auto gelijk = [](const QString& a, const QString& b) { return a.compare(b, Qt::CaseInsensitive) == 0; };
    const QString naam = NsBestand::bestandsnaamUitPad(plek);
    return std::any_of(boom.materiaallijst.begin(), boom.materiaallijst.end(), [&](const ClsMateriaalRecord* item) {
        const QString opgeslagen = boom.materiaalteksten.leesTekst(item->pad);
        // The names are compared first, so the full path is worked out only for the few that
        // match. An item without links does not hold on to its name, as nobody would see the wrong
        // picture.
        return gelijk(NsBestand::bestandsnaamUitPad(opgeslagen), naam) && gelijk(materiaalpad(opgeslagen), plek) &&
               boom.materiaalkoppelingen.telKoppelingen(item->id, itemMateriaal) > 0;
    });
}

// Where the person has a picture of this name in the media folder, and its file is gone; else empty.
QString plekVanVermist(const ClsDatabase& boom, std::uint32_t persoonId, const QString& naam)
{
    for (const ClsMateriaalHoofdvenster& item : materiaalVan(boom, persoonId)) {
        const QString plek = materiaalpad(boom.materiaalteksten.leesTekst(item.pad));
        if (NsBestand::bestandsnaamUitPad(plek).compare(naam, Qt::CaseInsensitive) == 0 && ligtInMateriaalmap(plek) &&
            !Bestandssysteem::bestaat(plek))
            return plek;
    }
    return {};
}

// Whoever has the file under its old path gets the new one: the old one is going to be deleted. False: not everybody.
bool volgVerplaatsing(ClsDatabase& boom, const QString& oud, const QString& opgeslagen)
{
    return wijzigPaden(boom, [&](const QString& ander) {
        return Bestandssysteem::zelfdeBestand(materiaalpad(ander), oud) ? opgeslagen : QString();
    });
}

ClsMateriaalRecord itemVoor(ClsDatabase& boom, const QString& opgeslagen, const QString& omschrijving)
{
    const std::uint32_t pad = bewaarMateriaalpad(boom.materiaalteksten, opgeslagen);
    // `voegIn` catches this and answers false, before any link exists.
    if (pad == 0)
        throw TekstNietOpgeslagen();
    // One path means one item: whoever links the same path shares it, with the description and the
    // flag that it has. An item without links is not reused this way, because its values are old.
    for (const ClsMateriaalRecord* item : boom.materiaallijst)
        if (item->pad == pad && boom.materiaalkoppelingen.telKoppelingen(item->id, itemMateriaal) > 0)
            return *item;
    // The id may be that of such a left-over item, which is then overwritten below with the new
    // values. A new item is not stored here; the caller passes it on when adding the link.
    ClsMateriaalRecord item(materiaalIdVoor(boom, pad));
    item.pad = pad;
    item.omschrijving = boom.materiaalteksten.bewaarInvoer(omschrijving);
    item.publiceren = 1;
    item.type = typeVan(opgeslagen);
    if (boom.materiaallijst.bevat(item.id)) // left over, without links
        boom.schrijfMateriaal(item);
    return item;
}

bool voegIn(ClsDatabase& boom, std::uint32_t persoonId, int positie, const QString& opgeslagen,
            const QString& omschrijving)
{
    ClsMateriaalRecord item;
    try {
        item = itemVoor(boom, opgeslagen, omschrijving);
    } catch (const TekstNietOpgeslagen&) {
        return false;
    }
    // Read before the link is added, so the new item is not in it yet. A position outside the list
    // is moved to the nearest end: 9 in a list of three becomes 3.
    std::vector<ClsMateriaalHoofdvenster> lijst = materiaalVan(boom, persoonId);
    positie = std::clamp(positie, 0, int(lijst.size()));
    ClsMateriaalJoinRecord koppeling;
    koppeling.Volgorde = std::uint32_t(positie);
    // The link starts with the values of the item, which may be a shared one, and can differ from
    // it later.
    koppeling.omschrijving = item.omschrijving;
    koppeling.publiceren = item.publiceren;
    koppeling.MateriaalGebeurtenis = fgPersoon;
    koppeling.GebeurtenisId = persoonId;
    if (!boom.voegMateriaalToe(persoonId, itemPersoon, item, koppeling, true))
        return false;
    // Only the id is filled in, which is all that `nummer` uses. Adding at position 1 to A B C
    // gives the new link order 1, the same as B, until the renumbering makes it A 0, new 1, B 2, C
    // 3.
    lijst.emplace(lijst.begin() + positie, item.id);
    nummer(boom, persoonId, lijst);
    return true;
}

void logKoppelen(const QString& pad, const QString& map)
{
    // The last line gives the place of the folder in the path counted from 1, and 0 when it is not
    // in it.
    for (const QString& regel : {u"Bestand koppelen"_s, u"Padnaam bestand  : "_s + pad, u"Padnaam materiaal: "_s + map,
                                 u"Overeenkomst op  : "_s + QString::number(pad.indexOf(map) + 1)})
        Logboek::schrijfLogregel(regel);
}

bool schrijfOmschrijving(ClsDatabase& boom, std::uint32_t materiaalId, std::uint32_t omschrijving)
{
    ClsMateriaalRecord item = boom.materiaallijst.geefKopie(materiaalId);
    item.omschrijving = omschrijving;
    // An item that is no longer there counts as success, since nothing is left to describe.
    return item.id == 0 || boom.schrijfMateriaal(item) != 0;
}

// Also that of another computer.
QString materiaalmapVan(const NsEigenschappen::Waarden& waarden)
{
    return waarden.Files.isEmpty() ? waarden.FilesElders : waarden.Files;
}

// An import stores whole paths. What lay in the media folder `vorige` has this path in the folder of today.
QString padInMap(const QString& opgeslagen, const QString& vorige)
{
    // With `D:/fotos` as the former folder, `D:\fotos\jan.jpg` gives `jan.jpg`, while `E:\jan.jpg`
    // comes back unchanged. Both sides are compared with backslashes, but the answer is cut from
    // the stored text itself.
    const QString begin = NsBestand::naarBackslash(NsBestand::metScheider(vorige));
    return NsBestand::naarBackslash(opgeslagen).startsWith(begin) ? opgeslagen.mid(begin.size()) : opgeslagen;
}

// Of the files that belong in the media folder, which was `vorige`: how many there are, and how many it holds.
std::pair<std::ptrdiff_t, std::ptrdiff_t> telInMateriaalmap(const ClsDatabase& boom, const QString& vorige)
{
    // Paths that start with a slash, with `$KWISTEL` or with a drive and a slash lie outside the
    // media folder and are not counted.
    static const QRegularExpression elders(u"^([/\\\\]|[$]KWISTEL|[A-Za-z]:[/\\\\])"_s);
    std::ptrdiff_t alle = 0, aanwezig = 0;
    // Made anew for each count. `volgVerhuisdeMap` changes the folder in the settings between two
    // counts, and the second must look in the new one.
    Materiaalbestanden bestanden;
    for (const ClsMateriaalRecord* item : boom.materiaallijst)
        if (const QString pad = padInMap(boom.materiaalteksten.leesTekst(item->pad), vorige); !pad.contains(elders)) {
            ++alle;
            aanwezig += bestanden.bestaat(pad);
        }
    return {alle, aanwezig};
}
} // namespace

bool volgVerhuisdeMap(ClsDatabase& boom)
{
    const NsEigenschappen::Waarden oud = NsEigenschappen::waarden;
    // Looks beside the tree for a folder with the same last name as the former media folder, in
    // case both were moved together.
    const QString vorige = NsBestand::zonderScheider(materiaalmapVan(oud)),
                  naam = NsBestand::bestandsnaamUitPad(vorige),
                  map = Bestandssysteem::zoekBestand(boom.stamboommap + naam) + u'/';
    const bool isEr = Bestandssysteem::mapBestaat(oud.Files);
    // The name may be a stranger's: ".." would make everything beside the tree a picture of it.
    if (naam.isEmpty() || naam.startsWith(u'.') || !Bestandssysteem::mapBestaat(map) ||
        (isEr && (!EigenMappen::isGeweigerd(boom, oud.Files) || Bestandssysteem::zelfdeBestand(oud.Files, map))))
        return false;
    // Must be counted before the settings change, because counting looks in the folder that they
    // name. A folder that is gone holds nothing.
    const std::ptrdiff_t eerst = isEr ? telInMateriaalmap(boom, vorige).second : 0;
    NsEigenschappen::Waarden nieuw = oud;
    nieuw.Files = map;
    // The new folder is put in the settings on trial, since the count below needs it there.
    NsEigenschappen::vervang(nieuw);
    // Another tree beside this one may have its pictures there, of which a few have the same names.
    if (const auto [alle, nu] = telInMateriaalmap(boom, vorige); nu == 0 || 2 * nu < alle || nu < eerst) {
        // Not convincing, so the old settings return. Of 10 files that belong there, 5 found are
        // enough and 4 are not. None found is always too few, and the new folder may not hold
        // fewer than the old one did.
        NsEigenschappen::vervang(oud);
        return false;
    }
    if (!boom.onvolledig) {
        boom.zetGewijzigd(true);
        // Gets the old settings, because the whole paths to be shortened start with the former
        // folder.
        neemMeeUit(boom, oud);
    }
    toonInformatie(ClsVertaler::vertaal(isEr ? u"Deze map met foto's en ander materiaal wordt niet gebruikt:"_s
                                             : u"De map met foto's en ander materiaal is er niet:"_s) +
                   u'\n' + vorige + u"\n\n"_s +
                   ClsVertaler::vertaal(u"De foto's staan naast de stamboom, en worden daar gebruikt:"_s) + u'\n' +
                   map);
    return true;
}

void neemMeeUit(ClsDatabase& boom, const NsEigenschappen::Waarden& vorige)
{
    const QString map = materiaalmapVan(vorige);
    Materiaalbestanden bestanden;
    wijzigPaden(boom, [&](const QString& opgeslagen) {
        const QString pad = padInMap(opgeslagen, map);
        // A path changes only when it lay in the former folder, no file is found under it any
        // more, and the shortened path does lead to one.
        return pad != opgeslagen && !bestanden.bestaat(opgeslagen) && bestanden.bestaat(pad) ? pad : QString();
    });
}

bool isMateriaalmapBruikbaar(const ClsDatabase& boom)
{
    const QString map = materiaalmap();
    // A missing folder is no hindrance while no item belongs in it, as in a tree without pictures.
    if (Bestandssysteem::mapBestaat(map) || telInMateriaalmap(boom, map).first == 0)
        return true;
    toonFout(ClsVertaler::vertaal(u"De map met foto's en ander materiaal is er niet:"_s) + u'\n' + map + u"\n\n"_s +
             ClsVertaler::vertaal(
                 u"Sluit de schijf met die map aan, of kies een andere map bij Stamboom - Eigenschappen."_s));
    return false;
}

bool ligtInMateriaalmap(const QString& pad)
{
    // The comparison of texts comes first and often settles it; `ligtIn` is asked only when the
    // texts do not match.
    return QDir::cleanPath(pad).startsWith(materiaalmap()) || Bestandssysteem::ligtIn(pad, materiaalmap());
}

// Works in an order that spares the original: the file gets its place, other items that point to
// it follow, the link is made, and only then is the original deleted. True means that the person
// got a new link.
bool koppelBestand(ClsDatabase& boom, std::uint32_t persoonId, int positie, const QString& gekozen, Kopieermodus modus)
{
    const QString pad = QDir::cleanPath(gekozen), map = materiaalmap();
    if (NsBestand::extensieUitPad(pad).toLower() == u".gif" && NsBestand::isGeanimeerdeGif(pad)) {
        toonFout(ClsVertaler::vertaal(u"Kwistel ondersteunt geen animatie in een gif-bestand."_s) + u'\n' + pad);
        return false;
    }
    const QString alGekoppeld = u"Dit bestand is al aan de persoon gekoppeld."_s;
    // Only a file from outside the media folder can be moved. One that lies inside stays where it
    // is, whatever the mode.
    const bool binnen = ligtInMateriaalmap(pad), gaatWeg = !binnen && modus == verplaats;
    // Asked before copying, so that a refusal leaves no needless copy in the media folder.
    if (isAlGekoppeld(boom, persoonId, pad)) {
        toonInformatie(alGekoppeld);
        return false;
    }
    if (uitgebreidLoggen)
        logKoppelen(pad, map);
    const QString vermist = binnen ? QString() : plekVanVermist(boom, persoonId, NsBestand::bestandsnaamUitPad(pad));
    // The question is put only when a picture of that name is missing; the name alone does not
    // prove that this is the same one.
    const bool komtTerug =
        !vermist.isEmpty() && vraagJaNee(ClsVertaler::vertaal(u"Het bestand van een foto met deze naam ontbreekt:"_s) +
                                         u'\n' + vermist + u"\n\n"_s + ClsVertaler::vertaal(u"Is dit die foto?"_s));
    // A picture that comes back goes to its old place, where the existing link finds it again.
    // Another one gets a place from `plekVoor`, for which `isVanVermist` also marks the names of
    // missing pictures as taken.
    const QString doel = binnen ? pad
                                : legNeer(pad,
                                          komtTerug ? vermist
                                                    : plekVoor(pad, map + NsBestand::bestandsnaamUitPad(pad),
                                                               std::bind_front(isVanVermist, std::cref(boom))),
                                          gaatWeg ? Neerleggen::alsVasteKopie : Neerleggen::alsKopie);
    if (doel.isEmpty()) {
        toonFout(metReden(ClsVertaler::vertaal(u"Kwistel kan dit bestand niet naar de map met materiaal kopiëren:"_s) +
                          u'\n' + pad));
        return false;
    }
    const QString opgeslagen = opgeslagenPad(doel, map);
    // The media folder may hold a link to this very file.
    const bool verwijderen =
        gaatWeg && !Bestandssysteem::zelfdeBestand(pad, doel) && volgVerplaatsing(boom, pad, opgeslagen);
    // Checked again with the final place: the person may have had the file under its old path, or
    // it was the missing picture. In the last case the old link serves again, so there is neither
    // a new link nor a message.
    const bool hadHetAl = isAlGekoppeld(boom, persoonId, doel); // under another name
    if (hadHetAl && !komtTerug)
        toonInformatie(alGekoppeld);
    else if (!hadHetAl &&
             !voegIn(boom, persoonId, positie, opgeslagen,
                     NsBestand::zonderExtensie(NsBestand::bestandsnaamUitPad(pad)))) // without a number of ours
        return false;
    // The original stays when an item that uses it could not be given the new path. A failure to
    // delete is only reported, because the copy and its link are already good.
    if (verwijderen && !NsBestand::verwijderBestand(pad))
        toonFout(metReden(
            ClsVertaler::vertaal(u"Het bestand is gekopieerd, maar het origineel kan niet worden verwijderd:"_s) +
            u'\n' + pad));
    if (boom.telMateriaal(persoonId, itemPersoon) == 0)
        boom.voegOnlineVerzoekToeMetFamilie(persoonId, orGewijzigd);
    // Also sent when no link was added, since other items may have got a new path.
    Q_EMIT boomsignalen().materiaalGewijzigd();
    Q_EMIT boomsignalen().tekstenGewijzigd();
    return !hadHetAl;
}

void ontkoppelBestand(ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t materiaalId)
{
    // Counted before the link goes, because the request is made only when the count drops from
    // something to 0.
    const bool hadPublieke = boom.telMateriaal(persoonId, itemPersoon) > 0;
    boom.ontkoppelMateriaal(persoonId, itemPersoon, materiaalId);
    boom.ruimMateriaalOp(materiaalId);
    // Closes the gap: after the second of three is gone, the orders 0 and 2 become 0 and 1.
    nummer(boom, persoonId, materiaalVan(boom, persoonId));
    if (hadPublieke && boom.telMateriaal(persoonId, itemPersoon) == 0)
        boom.voegOnlineVerzoekToeMetFamilie(persoonId, orGewijzigd);
}

void verplaatsNaar(ClsDatabase& boom, std::uint32_t persoonId, int van, int naar)
{
    std::vector<ClsMateriaalHoofdvenster> lijst = materiaalVan(boom, persoonId);
    if (van == naar || std::min(van, naar) < 0 || std::max(van, naar) >= int(lijst.size()))
        return;
    // A copy, as the element itself is gone after the removal.
    const ClsMateriaalHoofdvenster item = lijst[std::size_t(van)];
    lijst.erase(lijst.begin() + van);
    // `naar` is the place in the finished list. Moving A from 0 to 2 in A B C D first leaves B C D
    // and then gives B C A D.
    lijst.insert(lijst.begin() + naar, item);
    nummer(boom, persoonId, lijst);
}

bool zetOmschrijving(ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t materiaalId, const QString& text)
{
    const std::uint32_t id = boom.materiaalteksten.bewaarInvoer(text);
    // The item takes the same description only when this is its one link; with more links it keeps
    // its own. It is written last, after the link has been stored.
    return zetInKoppeling(boom, persoonId, materiaalId, &ClsMateriaalJoinRecord::omschrijving, id) && isBewaard(boom) &&
           (koppelingenVan(boom, materiaalId).size() != 1 || schrijfOmschrijving(boom, materiaalId, id));
}

bool zetPubliceren(ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t materiaalId, bool waarde)
{
    if (!zetInKoppeling(boom, persoonId, materiaalId, &ClsMateriaalJoinRecord::publiceren, waarde))
        return false;
    boom.ruimMateriaalOp(materiaalId); // derives the flag of the item from its links
    return isBewaard(boom);
}

bool zetGebeurtenis(ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t materiaalId, std::uint32_t soort,
                    std::uint32_t gebeurtenisId)
{
    {
        // Kind and id of the event belong together, so they are written in one bundle. The first
        // write also shows whether the link exists.
        const ClsIndexbestand::Bundel samen(boom.materiaalkoppelingen);
        if (!zetInKoppeling(boom, persoonId, materiaalId, &ClsMateriaalJoinRecord::MateriaalGebeurtenis, soort))
            return false;
        zetInKoppeling(boom, persoonId, materiaalId, &ClsMateriaalJoinRecord::GebeurtenisId, gebeurtenisId);
    }
    return isBewaard(boom);
}

bool zetItemomschrijving(ClsDatabase& boom, std::uint32_t materiaalId, const QString& text)
{
    const std::uint32_t oud = boom.materiaallijst.geefKopie(materiaalId).omschrijving;
    const auto koppelingen = koppelingenVan(boom, materiaalId);
    // A single link to a person with the same description as the item is changed together with it,
    // so that the two stay equal. In other cases only the item changes, and a description that a
    // link has for itself is kept.
    if (koppelingen.size() == 1 && koppelingen[0].soort2 == itemPersoon && koppelingen[0].omschrijving == oud)
        return zetOmschrijving(boom, koppelingen[0].id2, materiaalId, text);
    return schrijfOmschrijving(boom, materiaalId, boom.materiaalteksten.bewaarInvoer(text));
}

void zetItemPubliceren(ClsDatabase& boom, std::uint32_t materiaalId, bool waarde)
{
    {
        const ClsIndexbestand::Bundel samen(boom.materiaalkoppelingen);
        // The links come as a list of their own, so writing them does not disturb the loop.
        for (ClsMateriaalJoinRecord koppeling : koppelingenVan(boom, materiaalId)) {
            koppeling.publiceren = waarde;
            boom.materiaalkoppelingen.wijzigJoinrecord(koppeling);
        }
    }
    isBewaard(boom);
    ClsMateriaalRecord item = boom.materiaallijst.geefKopie(materiaalId);
    // The item gets the same flag as its links have just been given.
    item.publiceren = waarde;
    boom.schrijfMateriaal(item);
}
} // namespace Materiaalbeheer
