/*
 * Works out under which name a report refers to a media file, and copies the file or converts it
 * to JPEG when the token asks for that. The constructor only sorts the path by its extension;
 * exporting and naming without a copy then call load for the size, while the unchanged name is
 * given without it. All three share the flag besloten, so the first one called settles the name
 * for the life of the object. The list at the end fills itself from the person's media records
 * through one helper, with a different condition for each caller.
 */
#include "templates/tokens/clsSjabloonMemo.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "platform/vreemdbestand.h"
#include "services/nsBestand.h"
#include "templates/interpreter/clsSjabloonParserData.h"
#include "templates/sjabloonmappen.h"
#include <QBuffer>
#include <QImageReader>

using namespace Qt::StringLiterals;

// ---- one medium

ClsSjabloonMemo::ClsSjabloonMemo(const QString& pad, const QString& titel)
    : pad(pad), titel(titel), bestandsnaam(NsBestand::bestandsnaamUitPad(pad)),
      soort(soortVanExtensie(NsBestand::extensieUitPad(pad).toLower()))
{
}

// Expects the extension in lower case and with its dot, as the constructor passes it. One that
// isn't listed, an empty one included, gives overig.
ClsSjabloonMemo::Soort ClsSjabloonMemo::soortVanExtensie(const QString& extensie)
{
    // The space that ends each piece matters: without it the joined text would hold ".png.ppm" as
    // one entry and neither would be found.
    static const QStringList andere = u".bw .cel .cut .dib .emf .fax .icb .pal .pbm .pcc .pcd .pcx .pdd .pic .pgm .png "
                                      u".ppm .psd .psp .rgb .rgba .rla .rle .rpf .scr .sgi .tga .tif .tiff .vda .vst "
                                      u".webp .win .wmf"_s.split(u' ');
    if (extensie == u".bmp")
        return bitmap;
    if (extensie == u".jpg" || extensie == u".jpeg")
        return jpeg;
    if (extensie == u".gif")
        return gif;
    return andere.contains(extensie) ? andereAfbeelding : overig;
}

QString ClsSjabloonMemo::veiligeNaam(QString bestandsnaam)
{
    // Only A to Z are made lower case; accented capitals count as letters and stay. "Oma &
    // Opa.JPG" becomes "oma___opa.jpg". Different names can end up equal, such as "a b.png" and
    // "a_b.png".
    for (QChar& teken : bestandsnaam) {
        if (teken >= u'A' && teken <= u'Z')
            teken = teken.toLower();
        else if (!teken.isLetterOrNumber() && teken != u'.' && teken != u'-')
            teken = u'_';
    }
    return bestandsnaam;
}

// Pictures tell what they are, whatever their name is. Only a TGA doesn't: it begins as an icon may.
static void kiesFormaat(QImageReader& lezer)
{
    lezer.setDecideFormatFromContent(!lezer.fileName().endsWith(u".tga"_s, Qt::CaseInsensitive));
}

bool ClsSjabloonMemo::toontBrowser() const
{
    // Answers true for overig too, so that a document is copied as it is and never sent to the
    // JPEG conversion. Of andereAfbeelding only png and webp pass; a ".tif" gives false and is
    // converted.
    const QString extensie = NsBestand::extensieUitPad(pad).toLower();
    return soort != bitmap && (soort != andereAfbeelding || extensie == u".png" || extensie == u".webp");
}

// Only the size is needed, and that mostly stands in the header of the file.
void ClsSjabloonMemo::load()
{
    // A picture whose file is missing leaves maat invalid, and exporteer relies on that to leave
    // it out.
    if (soort == overig || !Bestandssysteem::bestaat(pad))
        return;
    QImageReader lezer(pad);
    kiesFormaat(lezer);
    // Some formats can't give their size without being decoded. Only then is the whole picture
    // read, which costs far more time and memory.
    maat = lezer.size();
    if (!maat.isValid())
        maat = lezer.read().size();
    if (maat.isValid())
        return;
    const int lader = soort == bitmap ? 1 : soort == andereAfbeelding ? 2 : soort == jpeg ? 3 : 4;
    Diagnose::fout(u"MemoPhoto::load (%1): %2"_s.arg(lader).arg(lezer.errorString()));
}

bool ClsSjabloonMemo::bewaarAlsJpeg(const QString& doel) const
{
    constexpr int megabytesVoorGroteScans = 2048;
    // This limit is static in Qt: once set it holds for every QImageReader in the process, the one
    // in load included, and not just for this conversion.
    QImageReader::setAllocationLimit(megabytesVoorGroteScans);
    QImageReader lezer(pad);
    kiesFormaat(lezer);
    // Turns the pixels as the orientation in the metadata says, because the new JPEG is written
    // from the bare pixels and would otherwise lie on its side.
    lezer.setAutoTransform(true);
    QBuffer uit;
    // Encoding goes to memory first, so a picture that can't be converted leaves the target file
    // untouched.
    if (!lezer.read().save(&uit, "JPEG")) {
        Diagnose::fout(u"MemoPhoto::exporteer: Kan de afbeelding niet omzetten"_s);
        return false;
    }
    Bestandssysteem::vervangBestand(doel, uit.data(), false);
    return true;
}

QString ClsSjabloonMemo::exporteer(bool alleSoorten, const QString& map, Exportbestanden& bestanden,
                                   const QStringList& eigenMappen)
{
    // The flag is set before the checks below. An export that they refuse therefore counts as the
    // decision too: the name stays empty, and a second call answers no message.
    if (std::exchange(besloten, true))
        return {};
    load();
    // These refusals are silent, as the answer is empty.
    if (bestandsnaam.isEmpty() || (soort == overig && !alleSoorten) || (soort != overig && !maat.isValid()) ||
        !Vreemdbestand::magMee(pad, eigenMappen))
        return {};
    const QString doelmap = NsBestand::metScheider(map);
    QString fout;
    try {
        // The extension is replaced before the name is cleaned, so the converted file always ends
        // in ".jpg" whatever the source was.
        naam = !toontBrowser()
                   ? bestanden.legNeer(pad, doelmap + veiligeNaam(NsBestand::zonderExtensie(bestandsnaam) + u".jpg"_s),
                                       fout, [this](const QString& doel) { return bewaarAlsJpeg(doel); })
                   : bestanden.legNeer(pad, doelmap + veiligeNaam(bestandsnaam), fout);
    } catch (const Exception& bezwaar) { // no room for the conversion
        fout = bezwaar.Message;
    }
    return fout;
}

void ClsSjabloonMemo::bepaalNaamZonderKopie(const QString& alsKopie)
{
    if (std::exchange(besloten, true))
        return;
    // Not needed for the name, but it makes the width and height available to tokens that come
    // later for the same medium.
    load();
    naam = alsKopie.isEmpty() ? veiligeNaam(bestandsnaam) : alsKopie;
}

void ClsSjabloonMemo::bepaalNaamOngewijzigd()
{
    // Capitals, spaces and other signs stay as they are, and the disk isn't touched.
    if (!std::exchange(besloten, true))
        naam = bestandsnaam;
}

// ---- the media of a person

namespace
{
template <class Past>
void verzamel(const ClsDatabase& boom, const ClsPersoon& persoon, std::vector<ClsSjabloonMemo>& memos, Past past)
{
    // Adds to memos without clearing it. The vector may move its elements while it grows, so take
    // the address of a medium only after the filling is done.
    std::vector<ClsMateriaalHoofdvenster> media;
    boom.leesMateriaal(persoon.idGet(), itemPersoon, media);
    for (const ClsMateriaalHoofdvenster& medium : media)
        if (past(medium))
            memos.emplace_back(materiaalpad(boom.materiaalteksten.leesTekst(medium.pad)),
                               boom.materiaalteksten.leesTekst(medium.omschrijving));
}

bool hoortBij(const ClsMateriaalHoofdvenster& medium, int gebeurtenis, const ClsSjabloonParserData& data)
{
    if (int(medium.MateriaalGebeurtenis) != gebeurtenis)
        return false;
    // Outside a walk over facts the current fact has id 0, and then no medium matches.
    if (gebeurtenis == tkFACT)
        return data.feit.id != 0 && medium.GebeurtenisId == data.feit.id;
    if (gebeurtenis == tkMARR || gebeurtenis == tkMARL || gebeurtenis == tkMARC || gebeurtenis == tkDIV)
        return medium.GebeurtenisId == data.koppeling.relatieId;
    // For the other events the kind alone decides; no number is compared.
    return true;
}
} // namespace

void ClsSjabloonMemoList::vul(const ClsDatabase& boom, const ClsSjabloonParserData& data, const ClsPersoon& persoon,
                              const std::vector<int>& gebeurtenissen, bool alleSoorten, Publicatie publicatie)
{
    verzamel(boom, persoon, memos, [&](const ClsMateriaalHoofdvenster& medium) {
        // Comparing two booleans picks exactly one of both groups: asking for nietGepubliceerd
        // gives only the media whose flag is 0. The test for an empty list is needed because
        // any_of over nothing is false, which would shut out every medium. A type of mtOnbepaald
        // passes as a photo here, unlike in vulPubliek.
        return (medium.publiceren != 0) == (publicatie == gepubliceerd) &&
               (alleSoorten || medium.type == mtFoto || medium.type == mtOnbepaald) &&
               (gebeurtenissen.empty() ||
                std::any_of(gebeurtenissen.begin(), gebeurtenissen.end(),
                            [&](int gebeurtenis) { return hoortBij(medium, gebeurtenis, data); }));
    });
}

void ClsSjabloonMemoList::vulPubliek(const ClsDatabase& boom, const ClsPersoon& persoon)
{
    verzamel(boom, persoon, memos,
             [](const ClsMateriaalHoofdvenster& medium) { return medium.publiceren && medium.type != mtOnbepaald; });
}
