/*
 * Keeps the properties of a tree in one shared set and carries them to and from an INI file.
 * Reading builds a complete set aside and hands it to vervang, which also installs the defaults.
 * Saving writes a file beside the target and then puts it in its place. The mutex covers only
 * vervang and mappen, so other code that touches the set has to stay on the main thread.
 */
#include "database/nsEigenschappen.h"
#include "platform/bestandssysteem.h"
#include "platform/metreden.h"
#include "platform/tIniFile.h"
#include "platform/uitzondering.h"

NsEigenschappen::Waarden NsEigenschappen::waarden;
bool NsEigenschappen::bladwijzersGewijzigd = false;

namespace
{
using namespace Qt::StringLiterals;

// More than anybody has; a file that claims more is damaged.
constexpr int maximumBladwijzers = 10000;

// Counts from 0 while the key counts from 1: 0 gives "Kwistel1".
QString alias(int i)
{
    return u"Kwistel%1"_s.arg(i + 1);
}
} // namespace

void NsEigenschappen::bewaar(const QString& pad)
{
    // Written anew each time, so that sections and keys stand in a fixed order.
    const QString nieuw = pad + u"_nieuw"_s;
    // An interrupted save can leave this file behind, already read-only, so the mark is cleared
    // before the file is removed. A link is passed over, because its attributes may be those of
    // the file it leads to.
    if (!Bestandssysteem::isKoppeling(nieuw))
        Bestandssysteem::zetAttributen(nieuw, Bestandssysteem::normaal);
    Bestandssysteem::verwijder(nieuw);
    TIniFile ini(nieuw);
    ini.WriteInteger(u"Relations"_s, u"MaxMainScreen"_s, waarden.MaxMainScreen);
    ini.WriteInteger(u"Relations"_s, u"MaxRelationScreen"_s, waarden.MaxRelationScreen);
    // A folder from another system is written back as it was read, so that opening and saving a
    // tree here does not lose it. It gives way as soon as Files is filled.
    ini.WriteString(u"Path"_s, u"Files"_s, waarden.Files.isEmpty() ? waarden.FilesElders : waarden.Files);
    for (int i = 0; i < aantalEigenMappen; ++i)
        ini.WriteString(u"Alias"_s, alias(i), waarden.Kwistel[i]);
    ini.WriteInteger(u"Tree"_s, u"Reference"_s, waarden.Reference);
    ini.WriteInteger(u"Bookmark"_s, u"Count"_s, static_cast<int>(waarden.bladwijzers.size()));
    // The keys count from 1, as lees expects: the first bookmark stands under Id1, Caption1 and so
    // on.
    for (std::size_t i = 0; i < waarden.bladwijzers.size(); ++i) {
        const ClsBladwijzer& bladwijzer = waarden.bladwijzers[i];
        const QString n = QString::number(i + 1);
        ini.WriteInteger(u"Bookmark"_s, u"Id"_s + n, bladwijzer.persoonId);
        ini.WriteString(u"Bookmark"_s, u"Caption"_s + n, bladwijzer.titel);
        ini.WriteInteger(u"Bookmark"_s, u"Color"_s + n, bladwijzer.kleur);
        ini.WriteBool(u"Bookmark"_s, u"Lock"_s + n, bladwijzer.vast);
        ini.WriteBool(u"Bookmark"_s, u"IsNaamregel"_s + n, bladwijzer.isNaamregel);
    }
    // Has to come before the attributes are set, since these make the file read-only.
    ini.UpdateFile();
    // The mark tells a next start that this was not in the last save; saving takes it away.
    const unsigned gemerkt = Bestandssysteem::alleenLezen | Bestandssysteem::archief;
    // Marked before the exchange, so that the new file already carries the mark when it takes its
    // place.
    Bestandssysteem::zetAttributen(nieuw, gemerkt);
    if (!Bestandssysteem::vervangDoor(pad, nieuw))
        throw EBestandsfout(metReden(u"Kan bestand niet schrijven: "_s + pad));
    Bestandssysteem::zetAttributen(pad, gemerkt); // some disks keep the mark beside the file
}

void NsEigenschappen::lees(const QString& pad)
{
    const TIniFile ini(pad);
    Waarden gelezen;
    // The fresh set supplies the defaults, so a missing key gives 3 here and in the next line.
    gelezen.MaxMainScreen = ini.ReadInteger(u"Relations"_s, u"MaxMainScreen"_s, gelezen.MaxMainScreen);
    gelezen.MaxRelationScreen = ini.ReadInteger(u"Relations"_s, u"MaxRelationScreen"_s, gelezen.MaxRelationScreen);
    // Only a path that starts with a slash counts as a folder on this computer. Something like
    // "C:\Foto's" goes to FilesElders, and Files then stays empty.
    const QString map = ini.ReadString(u"Path"_s, u"Files"_s, {});
    (map.startsWith(u'/') ? gelezen.Files : gelezen.FilesElders) = map;
    for (int i = 0; i < aantalEigenMappen; ++i)
        gelezen.Kwistel[i] = ini.ReadString(u"Alias"_s, alias(i), {});
    gelezen.Reference = ini.ReadInteger(u"Tree"_s, u"Reference"_s, 0);
    // A count of 50000 is cut to 10000; a missing or negative one gives no bookmarks.
    const int aantal = std::min(ini.ReadInteger(u"Bookmark"_s, u"Count"_s, 0), maximumBladwijzers);
    for (int i = 1; i <= aantal; ++i) {
        const QString n = QString::number(i);
        ClsBladwijzer bladwijzer;
        bladwijzer.persoonId = ini.ReadInteger(u"Bookmark"_s, u"Id"_s + n, 0);
        bladwijzer.titel = ini.ReadString(u"Bookmark"_s, u"Caption"_s + n, {});
        bladwijzer.kleur = ini.ReadInteger(u"Bookmark"_s, u"Color"_s + n, ClsBladwijzer::vensterkleur);
        bladwijzer.vast = ini.ReadBool(u"Bookmark"_s, u"Lock"_s + n, false);
        bladwijzer.isNaamregel = ini.ReadBool(u"Bookmark"_s, u"IsNaamregel"_s + n, true);
        gelezen.bladwijzers.push_back(bladwijzer);
    }
    // The shared set changes only here, after everything has been read, so mappen gives a worker
    // thread either the old folders or the new ones, never a mixture.
    vervang(std::move(gelezen));
}

void NsEigenschappen::standaardwaarden()
{
    vervang({});
}

static std::mutex mappenslot;

NsEigenschappen::Waarden NsEigenschappen::mappen()
{
    const std::scoped_lock vast(mappenslot);
    // The other members keep their defaults: a copy from here says nothing about the reference
    // person or the bookmarks.
    Waarden kopie;
    kopie.Files = waarden.Files;
    std::copy(std::begin(waarden.Kwistel), std::end(waarden.Kwistel), kopie.Kwistel);
    return kopie;
}

void NsEigenschappen::vervang(Waarden nieuwe)
{
    const std::scoped_lock vast(mappenslot);
    waarden = std::move(nieuwe);
}
