/*
 * Keeps a list of texts in a file of consecutive records, each a `Kop` followed by UTF-16 text
 * with a closing zero, and finds texts by id and ids by text. `teksten` holds them by ascending
 * id, `opTekst` holds indexes into it in text order, and `sorteerkoppelingen` holds pairs of a
 * sort text's id and the id that refers to it. `initialiseer` fills these from the file. Small
 * changes run through `wijzig`, file first and tables after, while `vervangInhoud` swaps the whole
 * file. Changes hold `bestandsmutex`; look-ups share `tabelmutex`, which is taken exclusively to
 * alter the tables.
 */
#include "clsBestandMetTekstrecords.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/nsTekst.h"
#include "platform/parallel.h"
#include "platform/stroom.h"
#include "platform/tekstvolgorde.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "services/sorteer.h"
#include "storage/boomstand.h"
#include <cstring>

namespace
{
using Kop = ClsTekstrecordKop;
constexpr std::uint32_t hoogsteId = 0xFFFFFFFF; // never given out

// A stored text ends at its first zero, so that it reads back as it was written.
QString totNul(const QString& tekst)
{
    const qsizetype nul = tekst.indexOf(QChar(0));
    return nul < 0 ? tekst : tekst.left(nul);
}
} // namespace

void loopLangsTekstrecords(const QByteArray& bytes, const Tekstrecordbezoek& record, const Tekstrecordbezoek& schade)
{
    const auto grootte = std::uint64_t(bytes.size());
    for (std::uint64_t p = 0; p < grootte;) {
        Kop kop;
        // Near the end fewer bytes may be left than a `Kop` takes. Clearing the tag first keeps a
        // fresh header's own value from completing a partly copied one.
        kop.magickey = 0;
        std::memcpy(&kop, bytes.constData() + p, std::min<std::uint64_t>(sizeof kop, grootte - p));
        // The sum is made in 64 bits, so a damaged length can't wrap round to a small offset. A
        // good tag with a length past the end goes to `schade`, header included.
        if (kop.isGeldig() && p + sizeof kop + kop.lengte <= grootte) {
            record(std::uint32_t(p), kop);
            p += sizeof kop + kop.lengte;
        } else {
            schade(std::uint32_t(p++), kop); // the next record is found by its tag, and may begin anywhere
        }
    }
}

// Damage between two records doesn't lower the answer, since a later whole record raises it again.
// Without any whole record it is 0.
static qint64 eindeVanLaatsteTekst(const QByteArray& bytes)
{
    qint64 einde = 0;
    loopLangsTekstrecords(
        bytes,
        [&](std::uint32_t positie, const Kop& kop) { einde = qint64(positie) + qint64(sizeof kop) + kop.lengte; },
        [](std::uint32_t, const Kop&) {});
    return einde;
}

ClsTekstlijst::ClsBestandMetTekstrecords(const QString& naam, eKwistelbestand soort, bool metHoofdletters,
                                         int toegangsmodus)
    : ClsBestandbasis(naam, soort, toegangsmodus), hoofdlettergevoelig(metHoofdletters)
{
}

ClsTekstlijst::~ClsBestandMetTekstrecords()
{
    ClsTekstlijst::sluit();
}

// ---- the file

bool ClsTekstlijst::maakAan()
{
    return maakLeegBestand(QStringLiteral("ClsBestandMetTekstrecords::maakAan"));
}

void ClsTekstlijst::open(Toegang toegang)
{
    // On disk the access must match exactly: asking for `lezen` also closes a stream that was open
    // for writing. In memory one image serves both.
    if (bestandsstroom && (modus == inGeheugen || stroomtoegang == toegang))
        return;
    const QString plaats = QStringLiteral("ClsBestandMetTekstrecords::open");
    if (modus == inGeheugen) {
        try {
            auto beeld = std::make_unique<Geheugenstroom>();
            beeld->laadUitBestand(bestandspad); // kept only when complete: `bewaar` would write half a file back
            bestandsstroom = std::move(beeld);
            beeldGewijzigd = false;
            return;
        } catch (const Exception& e) {
            Diagnose::uitzondering(plaats, e);
            throw Exception(weergavenaam + u' ' + ClsVertaler::vertaal(QStringLiteral("niet geopend")) +
                            QStringLiteral(": ") + e.Message);
        }
    }
    try {
        if (bestandsstroom && !Bestandssysteem::bestaat(bestandspad)) { // deleted: this is all that is left of it
            if (toegang == lezen)
                return;
            eisAanwezig();
        }
        if (bestandsstroom) // another file that took its place isn't ours to go on in
            zetTerugUit(bestandsstroom.get());
        bestandsstroom.reset();
        toegang == schrijven ? zetSchrijfbaar() : zetAlleenLezen();
        bestandsstroom = std::make_unique<Bestandsstroom>(bestandspad, toegang == schrijven ? Bestandsstroom::schrijven
                                                                                            : Bestandsstroom::lezen);
        // The old stream is gone by now, so when opening fails there is none, and the next call
        // tries again.
        stroomtoegang = toegang;
    } catch (const Exception& e) {
        meldNietGeopend(plaats, e);
    }
}

// After a change, whatever became of it. When this fails, the next one who needs the file tries again, and hears why
// not.
void ClsTekstlijst::heropen()
{
    try {
        open(lezen);
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("ClsBestandMetTekstrecords::open"), e);
    }
}

std::uint32_t ClsTekstlijst::bestandsgrootte()
{
    const clsLock vast(bestandsmutex);
    // Closed when somebody else had the file at the last write: without another try the tree could not be saved.
    if (!bestandsstroom && !geladen)
        return 0;
    open(lezen);
    return std::uint32_t(bestandsstroom->grootte());
}

QByteArray ClsTekstlijst::inhoud()
{
    const clsLock vast(bestandsmutex);
    open(lezen);
    // The image includes changes not yet saved. On disk the read moves the stream's position,
    // which is why `schrijfOp` seeks before each write.
    if (const auto* beeld = dynamic_cast<const Geheugenstroom*>(bestandsstroom.get()))
        return beeld->bytes();
    QByteArray bytes(bestandsstroom->grootte(), Qt::Uninitialized);
    bestandsstroom->zoek(0);
    bestandsstroom->leesPrecies(bytes.data(), bytes.size());
    return bytes;
}

// Everything that can be prepared is done before the file is replaced. `leesRecords` sets the
// three members saved here as it goes, so a failure has to put them back; the tables are touched
// last.
void ClsTekstlijst::vervangInhoud(const QByteArray& bytes)
{
    const clsLock vast(bestandsmutex);
    const auto vorigeKop = eersteKop;
    const auto vorigeSchade = teWissen;
    const bool metHoofdletters = hoofdlettergevoelig;
    try {
        std::vector<Tekst> gelezen = leesRecords(bytes);
        // Without a record there is no tag to tell how capitals count, so the list keeps its
        // setting. This must precede the sorting, which depends on it.
        if (!eersteKop)
            hoofdlettergevoelig = metHoofdletters;
        std::vector<std::uint32_t> volgorde = sorteerOpTekst(gelezen);
        vervangDoorGepakt(bytes);
        zetTabellen(std::move(gelezen), std::move(volgorde));
    } catch (...) {
        eersteKop = vorigeKop;
        teWissen = vorigeSchade;
        hoofdlettergevoelig = metHoofdletters;
        throw;
    }
    ++teller;
    // This stream still shows the old contents, and `open` would go on using it.
    bestandsstroom.reset();
    beeldGewijzigd = false;
    heropen();
}

// Saves nothing: unsaved changes in a memory image are lost unless `bewaar` came first.
void ClsTekstlijst::sluit()
{
    const clsLock vast(bestandsmutex);
    if (!bestandsstroom)
        return;
    bestandsstroom.reset();
    beeldGewijzigd = false;
    zetAlleenLezen();
    zetTabellen({}, {});
    geladen = false;
}

// True when there is nothing to write, as on disk, where changes go straight to the file. False
// means that changing is not allowed; `zetModus` then keeps the old mode.
bool ClsTekstlijst::bewaarBeeld()
{
    auto* const beeld = dynamic_cast<Geheugenstroom*>(bestandsstroom.get());
    if (!beeld || !beeldGewijzigd)
        return true;
    if (!magWijzigen())
        return false;
    Bestandssysteem::zetAttributen(bestandspad, Bestandssysteem::alleenLezen | Bestandssysteem::archief);
    beeld->bewaarNaarBestand(bestandspad); // which keeps the attributes
    beeldGewijzigd = false;
    return true;
}

void ClsTekstlijst::bewaar()
{
    const clsLock vast(bestandsmutex);
    bewaarBeeld();
}

void ClsTekstlijst::zetTerug()
{
    const clsLock vast(bestandsmutex);
    zetTerugUit(bestandsstroom.get());
    if (modus == opSchijf) {
        bestandsstroom.reset();
        heropen();
    }
}

void ClsTekstlijst::zetModus(int nieuweModus)
{
    const clsLock vast(bestandsmutex);
    if (!bewaarBeeld())
        return; // refused: the changes stay in memory until they may be saved
    modus = nieuweModus;
    if (bestandsstroom) {
        // `open` would keep an existing stream, so it is dropped to get the kind that the new mode
        // needs. A list that was closed stays closed.
        bestandsstroom.reset();
        heropen();
    }
}

void ClsTekstlijst::initialiseer(const QString& pad)
{
    const clsLock vast(bestandsmutex);
    bestandsstroom.reset();
    zetTabellen({}, {});
    geladen = false;
    bestandspad = pad;
    try {
        herstelOnderbrokenPak();
    } catch (const Exception& e) {
        Diagnose::fout(e.Message);
        throw;
    }
    ClsBestandbasis::initialiseer(pad);
    maakAan();
    eisAanwezig();
    QString zonderGeheugen = QStringLiteral("Te weinig geheugen voor bestand ");
    try {
        QByteArray bytes = inhoud();
        // What follows the last whole record is cut from the file and from the copy alike, so that
        // the next record joins on and the tables match the file.
        if (const qint64 einde = eindeVanLaatsteTekst(bytes); einde < bytes.size()) {
            open(schrijven);
            bestandsstroom->zetGrootte(einde); // half a text, which a crash left
            bytes.truncate(einde);
        }
        // From here on running out of memory concerns the tables, so the message changes with it.
        zonderGeheugen = QStringLiteral("Geen index gemaakt voor ");
        std::vector<Tekst> gelezen = leesRecords(bytes);
        std::vector<std::uint32_t> volgorde = sorteerOpTekst(gelezen);
        zetTabellen(std::move(gelezen), std::move(volgorde));
    } catch (const std::bad_alloc&) {
        Diagnose::fout(zonderGeheugen + weergavenaam);
        throw Exception(zonderGeheugen + weergavenaam);
    }
    // Set only after every step succeeded. Until then `schrijfTekstrecord` loads the list again
    // before it gives out an id.
    geladen = true;
    zetAlleenLezen();
    meldGeinitialiseerd();
}

// The frame of every change to an open file: write it, change the tables, mark the file, and leave it open for reading
// whatever happened.
template <typename Werk> void ClsTekstlijst::wijzig(const QString& spoor, bool markeerGewijzigd, Werk&& schrijf)
{
    // Runs after a failure too, because part of the bytes may have been written by then.
    const auto rondAf = [&] {
        Boomstand::telWijziging(bestandsoort);
        if (markeerGewijzigd)
            gewijzigd = true;
        Logboek::schrijfUitgebreid(weergavenaam +
                                   (gewijzigd ? QStringLiteral(": dirty true") : QStringLiteral(": dirty false")));
        heropen();
    };
    if (!spoor.isEmpty())
        Logboek::schrijfUitgebreid(weergavenaam + spoor);
    // Set before the writing: a write that fails halfway may already have altered the image.
    beeldGewijzigd = true;
    try {
        wisBeschadiging();
        schrijf();
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("objTxtFile::indexCreate"), e);
        Logboek::schrijfLogregel(e.Message);
        rondAf();
        throw;
    }
    ++teller;
    rondAf();
}

// A write that stores fewer bytes than asked counts as failed.
void ClsTekstlijst::schrijfOp(std::uint32_t positie, const void* bytes, qint64 aantal)
{
    bestandsstroom->zoek(positie);
    if (bestandsstroom->schrijf(bytes, aantal) != aantal)
        throw Exception(metReden(QStringLiteral("Kan recordinformatie niet schrijven naar ") + weergavenaam));
    bestandsstroom->rondAf();
}

// Each place is four bytes to be zeroed: the tag of a broken record, or the id of a text that a
// later one replaced. A place leaves the list only after its write, so a failure keeps it for the
// next change.
void ClsTekstlijst::wisBeschadiging()
{
    const std::uint32_t geen = 0;
    for (; !teWissen.empty(); teWissen.pop_back())
        schrijfOp(teWissen.back(), &geen, sizeof geen);
}

std::uint32_t ClsTekstlijst::voegRecordToe(const Kop& kop, const QString& tekst)
{
    QByteArray bytes(reinterpret_cast<const char*>(&kop), sizeof kop);
    bytes.append(reinterpret_cast<const char*>(tekst.utf16()), kop.lengte); // with its closing zero
    const qint64 einde = bestandsstroom->grootte();
    // Ids are the last one plus 1. After this one the next would wrap to 0, which marks a removed
    // record.
    if (kop.id == hoogsteId) // nobody stores so many texts
        throw Exception(
            weergavenaam + QStringLiteral(": ") +
            ClsVertaler::vertaal(QStringLiteral("er kan geen tekst meer bij, want een tekst heeft het hoogst "
                                                "mogelijke nummer. De stamboom is waarschijnlijk "
                                                "beschadigd. Zet een recente veiligheidskopie terug.")));
    // Positions are kept in 32 bits, so the file may not grow past what they can express.
    if (einde + bytes.size() > 0xFFFFFFFFll)
        throw Exception(ClsVertaler::vertaal(QStringLiteral("Te weinig geheugen")));
    try {
        schrijfOp(std::uint32_t(einde), bytes.constData(), bytes.size());
        if (auto* bestand = dynamic_cast<Bestandsstroom*>(bestandsstroom.get()))
            bestand->naarSchijf(); // records with its id follow
    } catch (const Exception&) {
        // Half a record must not stay: it would take in the next one.
        try {
            bestandsstroom->zetGrootte(einde);
        } catch (const Exception&) {
            // Cutting failed as well. The place is noted, and `wisBeschadiging` clears the tag
            // before the next record is written.
            teWissen.push_back(std::uint32_t(einde));
        }
        throw;
    }
    return std::uint32_t(einde);
}

// ---- the tables

void ClsTekstlijst::zetTabellen(std::vector<Tekst> rij, std::vector<std::uint32_t> volgorde)
{
    // Built before the lock is taken, so that readers wait only for three swaps. The old tables
    // end up in the parameters and this set, and are freed after the lock is released.
    std::set<std::pair<std::uint32_t, std::uint32_t>> koppelingen;
    for (const Tekst& tekst : rij)
        if (tekst.sorteerId != 0)
            koppelingen.emplace(tekst.sorteerId, tekst.id);
    const std::scoped_lock tabellen(tabelmutex);
    teksten.swap(rij);
    opTekst.swap(volgorde);
    sorteerkoppelingen.swap(koppelingen);
}

// Answers the texts by ascending id, one for each id. On the way it sets `eersteKop`, the way
// capitals count, and the places in `teWissen`, which the next change clears.
std::vector<ClsTekstlijst::Tekst> ClsTekstlijst::leesRecords(const QByteArray& bytes)
{
    eersteKop.reset();
    teWissen.clear();
    // An empty list decides by its kind, once for all: names differ by their capitals only by mistake, particles don't.
    if (bytes.isEmpty() && (bestandsoort == kbAchternaam || bestandsoort == kbTussenvoegsel))
        hoofdlettergevoelig = bestandsoort == kbTussenvoegsel;

    std::vector<Tekst> gelezen;
    std::vector<std::uint32_t> lengtes;
    const auto record = [&](std::uint32_t positie, const Kop& kop) {
        // The first record's tag holds the setting for capitals, even when that text was removed.
        // The tag `volgende` says nothing about it, and the current setting stays.
        if (!eersteKop) {
            eersteKop = positie;
            if (kop.magickey != Kop::volgende)
                hoofdlettergevoelig = kop.magickey == Kop::eersteMetHoofdletters;
        }
        // Id 0 marks a removed text, whose bytes stay in the file.
        if (kop.id != 0 && kop.id != hoogsteId) {
            gelezen.push_back({{}, kop.id, kop.sorteerId, positie});
            lengtes.push_back(kop.lengte);
        }
    };
    loopLangsTekstrecords(bytes, record, [&](std::uint32_t positie, const Kop& kop) {
        // Damage is reported byte by byte; only a place with a valid tag needs clearing, as its
        // length could take in records added later.
        if (kop.isGeldig())
            teWissen.push_back(positie);
    });
    // Sentences of one record are never corrected for another.
    if (bestandsoort == kbNotitie || bestandsoort == kbAantekening || bestandsoort == kbBron ||
        bestandsoort == kbMateriaalTekst)
        hoofdlettergevoelig = true;
    // The threads share no element: the vector has its final size and each fills its own range.
    Parallel::verdeel(gelezen.size(), 5000, [&](std::size_t begin, std::size_t einde) {
        for (std::size_t i = begin; i < einde; ++i) {
            QString tekst(lengtes[i] / 2, Qt::Uninitialized);
            // An odd length loses its last byte: 11 gives room for 5 characters, and 10 bytes are
            // copied.
            std::memcpy(tekst.data(), bytes.constData() + gelezen[i].positie + sizeof(Kop), lengtes[i] & ~1u);
            tekst.truncate(qsizetype(std::char_traits<char16_t>::length(reinterpret_cast<char16_t*>(tekst.data()))));
            gelezen[i].tekst = tekst;
        }
    });
    const auto opId = [](const Tekst& a, const Tekst& b) { return a.id < b.id; };
    // Stable, so that records with one id keep the order of the file, on which the choice below
    // rests.
    if (!std::is_sorted(gelezen.begin(), gelezen.end(), opId))
        std::stable_sort(gelezen.begin(), gelezen.end(), opId);
    // Of two texts with one id, which only damage can cause, records mean the one that was written last.
    std::size_t over = 0;
    // With ids 3, 3, 4 the first 3 is noted for clearing, the second moves to index 0 and 4 to
    // index 1; `over` ends at 2. Clearing the id field makes the older record a removed one at the
    // next reading.
    for (std::size_t i = 0; i < gelezen.size(); ++i) {
        if (i + 1 < gelezen.size() && gelezen[i + 1].id == gelezen[i].id)
            teWissen.push_back(gelezen[i].positie + std::uint32_t(offsetof(Kop, id)));
        else if (over++ != i)
            gelezen[over - 1] = std::move(gelezen[i]);
    }
    gelezen.resize(over);
    return gelezen;
}

// Answers indexes into `rij`, not ids. The beginning of each sort key is worked out once, and
// whole texts are compared only where two beginnings are equal.
std::vector<std::uint32_t> ClsTekstlijst::sorteerOpTekst(const std::vector<Tekst>& rij) const
{
    struct Sleutel {
        Tekstvolgorde::Sleutelbegin begin;
        std::uint32_t plaats;
    };
    const unsigned vlaggen = vergelijkvlaggen();
    std::vector<Sleutel> sleutels(rij.size());
    Parallel::verdeel(rij.size(), 2000, [&](std::size_t begin, std::size_t einde) {
        for (std::size_t i = begin; i < einde; ++i)
            sleutels[i] = {Tekstvolgorde::sleutelbegin(rij[i].tekst, vlaggen), std::uint32_t(i)};
    });
    // A null text stands for a removed one, which keeps its place in `teksten` but not in the text
    // order.
    std::erase_if(sleutels, [&](const Sleutel& s) { return rij[s.plaats].tekst.isNull(); });
    Parallel::sorteer(sleutels.begin(), sleutels.end(), [&](const Sleutel& a, const Sleutel& b) {
        if (a.begin != b.begin)
            return a.begin < b.begin;
        const int orde = Tekstvolgorde::vergelijk(rij[a.plaats].tekst, rij[b.plaats].tekst, vlaggen);
        // Equal texts go by place, so the outcome doesn't depend on how the work was divided, and
        // the lowest id comes first.
        return orde != 0 ? orde < 0 : a.plaats < b.plaats;
    });
    std::vector<std::uint32_t> volgorde(sleutels.size());
    std::transform(sleutels.begin(), sleutels.end(), volgorde.begin(), [](const Sleutel& s) { return s.plaats; });
    return volgorde;
}

// Answers null for id 0, an unknown id and a removed text. The pointer is good only while
// `teksten` stays as it is, so the caller holds one of the two mutexes.
const ClsTekstlijst::Tekst* ClsTekstlijst::vind(std::uint32_t id) const
{
    if (id == 0 || teksten.empty() || id > teksten.back().id)
        return nullptr;
    // Ids ascend from 1, so a text stands before its id by at most the number of ids that are missing.
    const std::size_t n = teksten.size(), gaten = teksten.back().id - n;
    // With ids 1, 2, 3, 5, 6 one is missing. For id 5 the search covers indexes 3 and 4 and finds
    // it at 3; for id 4 it covers 2 and 3, ends at id 5 and answers null. Without gaps one element
    // is left to look at.
    const auto laag = teksten.begin() + std::ptrdiff_t(id - 1 > gaten ? id - 1 - gaten : 0);
    const auto hoog = teksten.begin() + std::ptrdiff_t(std::min<std::size_t>(id, n));
    const auto gevonden = std::lower_bound(laag, hoog, id, [](const Tekst& t, std::uint32_t i) { return t.id < i; });
    return gevonden != hoog && gevonden->id == id && !gevonden->tekst.isNull() ? &*gevonden : nullptr;
}

// The first equal text, or where the text would stand.
bool ClsTekstlijst::zoekPlaats(const QString& tekst, unsigned vlaggen, int& plaats) const
{
    return zoekBinair(int(opTekst.size()), plaats, [&](int i) {
        return Tekstvolgorde::vergelijk(tekst, teksten[opTekst[std::size_t(i)]].tekst, vlaggen);
    });
}

// ---- reading

std::uint32_t ClsTekstlijst::aantal() const
{
    // Counted in `opTekst`, because `teksten` still has places for removed texts.
    const std::shared_lock tabellen(tabelmutex);
    return std::uint32_t(opTekst.size());
}

QString ClsTekstlijst::leesTekst(std::uint32_t id, bool volgSorteerId) const
{
    const std::shared_lock tabellen(tabelmutex);
    const Tekst* tekst = vind(id);
    if (!tekst)
        return {};
    // A `sorteerId` of 0, or one whose text is gone, gives null here, and the text itself is
    // answered.
    const Tekst* const sorteerAls = volgSorteerId ? vind(tekst->sorteerId) : nullptr;
    return sorteerAls ? sorteerAls->tekst : tekst->tekst;
}

// Unlike `leesTekst`, this doesn't fall back on the text itself: without a sort text the answer is
// null.
QString ClsTekstlijst::leesSorteerTekst(std::uint32_t id) const
{
    const std::shared_lock tabellen(tabelmutex);
    const Tekst* const tekst = vind(id);
    const Tekst* const sorteerAls = tekst ? vind(tekst->sorteerId) : nullptr;
    return sorteerAls ? sorteerAls->tekst : QString();
}

// `positie` is a rank in text order. With `geefSorteerId` both answers concern the sort text: id 0
// and a null string when there is no link. Past the end `*id` is left as it was.
QString ClsTekstlijst::geefTekstOpPositie(std::uint32_t positie, std::uint32_t* id, bool geefSorteerId) const
{
    const std::shared_lock tabellen(tabelmutex);
    if (positie >= opTekst.size())
        return {};
    const Tekst* tekst = &teksten[opTekst[positie]];
    if (id)
        *id = geefSorteerId ? tekst->sorteerId : tekst->id;
    if (geefSorteerId)
        tekst = vind(tekst->sorteerId);
    return tekst ? tekst->tekst : QString();
}

// The text is cut at its first zero, as it would be when stored. Answers 0 when it isn't there.
std::uint32_t ClsTekstlijst::zoekTekst(const QString& tekst) const
{
    const std::shared_lock tabellen(tabelmutex);
    int plaats = 0;
    return zoekPlaats(totNul(tekst), vergelijkvlaggen(), plaats) ? teksten[opTekst[std::size_t(plaats)]].id : 0;
}

QString ClsTekstlijst::zoekVanaf(const QString& getypt) const
{
    const std::shared_lock tabellen(tabelmutex);
    if (!autoAanvullen || opTekst.empty())
        return {};
    int plaats = 0;
    zoekPlaats(getypt, Tekstvolgorde::negeerHoofdletters, plaats);
    // Past the last text the last one is answered. Nothing here checks that the result begins with
    // what was typed.
    return teksten[opTekst[std::min(std::size_t(plaats), opTekst.size() - 1)]].tekst;
}

bool ClsTekstlijst::isGekoppeldAanGebruikteTekst(std::uint32_t id, const std::set<std::uint32_t>& gebruikt) const
{
    const std::shared_lock tabellen(tabelmutex);
    // Pairs sort on the sort text's id first, so all texts that refer to `id` follow from {id, 0}
    // on.
    for (auto k = sorteerkoppelingen.lower_bound({id, 0}); k != sorteerkoppelingen.end() && k->first == id; ++k)
        if (gebruikt.contains(k->second))
            return true;
    return false;
}

// ---- changing

std::uint32_t ClsTekstlijst::bewaarTekst(std::uint32_t id, const QString& tekst, bool markeerGewijzigd)
{
    // A null text removes; an empty one only answers 0. Otherwise `id` plays no part: the text
    // gets an id of its own, and the one under the old id stays.
    if (id != 0 && tekst.isNull())
        return verwijderTekstId(id, markeerGewijzigd);
    return totNul(tekst).isEmpty() ? 0 : schrijfTekstrecord(tekst, markeerGewijzigd);
}

// A text that is already there answers its existing id and nothing is written. When capitals don't
// count, "jan" answers the id of "Jan".
std::uint32_t ClsTekstlijst::schrijfTekstrecord(const QString& gegeven, bool markeerGewijzigd)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return 0;
    if (!geladen)
        initialiseer(bestandspad); // a list that only seems empty would give out ids that are in use
    Tekst nieuw{totNul(gegeven)};
    std::uint32_t& onlangs = onlangsGevonden[qHash(nieuw.tekst) % onlangsGevonden.size()];
    // A slot may be out of date after removals or a reload, so its index is checked against the
    // size and its text compared before use.
    if (onlangs < teksten.size() && teksten[onlangs].tekst == nieuw.tekst)
        return teksten[onlangs].id;
    int plaats = 0;
    if (zoekPlaats(nieuw.tekst, vergelijkvlaggen(), plaats)) {
        onlangs = opTekst[std::size_t(plaats)];
        return teksten[onlangs].id;
    }
    open(schrijven);

    // The last element is a living text, because removal strips the empty places at the end. One
    // more than its id keeps `teksten` ascending with a plain `push_back`.
    nieuw.id = teksten.empty() ? 1 : teksten.back().id + 1;
    Kop kop;
    // Only the first record tells how capitals count; later ones keep the tag a `Kop` starts with.
    if (!eersteKop)
        kop.magickey = hoofdlettergevoelig ? Kop::eersteMetHoofdletters : Kop::eersteZonderHoofdletters;
    kop.id = nieuw.id;
    // In bytes, with the closing zero: "Jan" gives 3 * 2 + 2 = 8.
    kop.lengte = std::uint32_t(nieuw.tekst.size()) * 2 + 2;
    wijzig(QStringLiteral(": schrijfTekstrecord ") + nieuw.tekst, markeerGewijzigd, [&] {
        // When this raises, the lines below are skipped and the tables still match the records in
        // the file.
        nieuw.positie = voegRecordToe(kop, nieuw.tekst);
        if (!eersteKop)
            eersteKop = nieuw.positie;
        const std::scoped_lock tabellen(tabelmutex);
        // The mutex has been held since the search, so `plaats` still fits. The new index is the
        // current size, as the text itself is added just after.
        opTekst.insert(opTekst.begin() + plaats, std::uint32_t(teksten.size()));
        teksten.push_back(std::move(nieuw));
    });
    return kop.id;
}

// Answers 0 whatever happened, which `bewaarTekst` passes on as the new id of a text that is gone.
std::uint32_t ClsTekstlijst::verwijderTekstId(std::uint32_t id, bool markeerGewijzigd)
{
    const clsLock vast(bestandsmutex);
    Tekst* const tekst = magWijzigen() ? vind(id) : nullptr;
    if (!tekst)
        return 0;
    open(schrijven);
    wijzig(QStringLiteral(": del text id%1").arg(id), markeerGewijzigd, [&] {
        const std::uint32_t geen = 0;
        // The id may be given out again: a text that kept its link would then sort as a stranger.
        for (auto link = sorteerkoppelingen.lower_bound({id, 0});
             link != sorteerkoppelingen.end() && link->first == id;) {
            Tekst* const ander = vind(link->second);
            schrijfOp(ander->positie + offsetof(Kop, sorteerId), &geen, sizeof geen);
            const std::scoped_lock tabellen(tabelmutex);
            ander->sorteerId = 0;
            link = sorteerkoppelingen.erase(link);
        }
        // The record keeps its bytes; id 0 makes `leesRecords` pass over it.
        schrijfOp(tekst->positie + offsetof(Kop, id), &geen, sizeof geen);

        const std::scoped_lock tabellen(tabelmutex);
        int plaats = 0;
        zoekPlaats(tekst->tekst, vergelijkvlaggen(), plaats);
        const auto nummer = std::uint32_t(tekst - teksten.data());
        // Texts that compare equal may stand side by side, so from the first of them on the exact
        // index is looked for.
        opTekst.erase(std::find(opTekst.begin() + plaats, opTekst.end(), nummer));
        sorteerkoppelingen.erase({tekst->sorteerId, id});
        // The place stays, because erasing it would shift the indexes in `opTekst`.
        tekst->tekst = QString();
        // No index in `opTekst` points at these any more. If 4 went earlier and now 5, the last,
        // goes too, both places disappear and the next new text gets 4.
        while (!teksten.empty() && teksten.back().tekst.isNull())
            teksten.pop_back(); // their ids are given out again
    });
    return 0;
}

bool ClsTekstlijst::zetSorteerId(std::uint32_t id, std::uint32_t sorteerId, bool markeerGewijzigd)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return false;
    // A text doesn't refer to itself: this answers true and leaves an existing link as it is.
    if (id == sorteerId)
        return true;
    Tekst* const tekst = vind(id);
    if (!tekst)
        return false;
    open(schrijven);
    wijzig({}, markeerGewijzigd, [&] {
        schrijfOp(tekst->positie + offsetof(Kop, sorteerId), &sorteerId, sizeof sorteerId);
        const std::scoped_lock tabellen(tabelmutex);
        // The old pair is found by the old `sorteerId`, so it has to go before that is
        // overwritten. Erasing a pair that isn't there does nothing.
        sorteerkoppelingen.erase({tekst->sorteerId, id});
        tekst->sorteerId = sorteerId;
        if (sorteerId != 0)
            sorteerkoppelingen.emplace(sorteerId, id);
    });
    return true;
}

std::uint32_t ClsTekstlijst::bewaarInvoer(const QString& tekst)
{
    const std::uint32_t id = nieuweTekst(tekst, true);
    // Input that was not stored raises, so that a caller can't take the 0 for a field left empty.
    if (id == 0 && !tekst.isEmpty())
        throw TekstNietOpgeslagen();
    return id;
}

bool ClsTekstlijst::vervangTekst(std::uint32_t id, const QString& gegeven)
{
    const clsLock vast(bestandsmutex);
    const QString nieuw = totNul(gegeven);
    const Tekst* const oud = magWijzigen() ? vind(id) : nullptr;
    int plaats = 0;
    // The search also finds the old text itself, so where capitals don't count a change of
    // capitals alone is refused here; `wijzigTekstrecord` does that.
    if (!oud || nieuw.isEmpty() || zoekPlaats(nieuw, vergelijkvlaggen(), plaats))
        return false;
    QByteArray bytes = inhoud();
    Kop kop;
    std::memcpy(&kop, bytes.constData() + oud->positie, sizeof kop);
    // The old length is still needed to cut out the old record; the tag, id and link are carried
    // over. From "Jan" to "Johan" the length goes from 8 to 12, and all later records move by 4
    // bytes, so `vervangInhoud` rebuilds the tables.
    const std::uint32_t oudeLengte = std::exchange(kop.lengte, std::uint32_t(nieuw.size()) * 2 + 2);
    QByteArray record(reinterpret_cast<const char*>(&kop), sizeof kop);
    record.append(reinterpret_cast<const char*>(nieuw.utf16()), kop.lengte);
    vervangInhoud(bytes.replace(oud->positie, qsizetype(sizeof kop) + oudeLengte, record));
    return true;
}

// Overwrites a text with one that compares equal, such as "jansen" with "Jansen" where capitals
// don't count. The order in `opTekst` therefore stays right.
std::uint32_t ClsTekstlijst::wijzigTekstrecord(const QString& gegeven, bool markeerGewijzigd)
{
    const clsLock vast(bestandsmutex);
    const QString nieuw = totNul(gegeven);
    int plaats = 0;
    if (!magWijzigen() || !zoekPlaats(nieuw, vergelijkvlaggen(), plaats))
        return 0;
    Tekst& tekst = teksten[opTekst[std::size_t(plaats)]];
    const std::uint32_t id = tekst.id;
    // Written over the old characters in place, so the length must be the same; the closing zero
    // stays where it is.
    if (tekst.tekst.size() != nieuw.size())
        return 0;
    open(schrijven);
    wijzig(QStringLiteral(": change ") + nieuw, markeerGewijzigd, [&] {
        schrijfOp(tekst.positie + std::uint32_t(sizeof(Kop)), nieuw.utf16(), nieuw.size() * 2);
        const std::scoped_lock tabellen(tabelmutex);
        tekst.tekst = nieuw;
    });
    return id;
}

// ---- capitals

void ClsTekstlijst::zetHoofdlettergevoeligheid(bool waarde)
{
    const clsLock vast(bestandsmutex);
    // The setting is stored in the first record's tag, so an empty list has nowhere to keep it.
    if (!magWijzigen() || !eersteKop)
        return;
    open(schrijven);
    wijzig({}, true, [&] {
        const std::uint32_t tag = waarde ? Kop::eersteMetHoofdletters : Kop::eersteZonderHoofdletters;
        schrijfOp(*eersteKop, &tag, sizeof tag);
        // Setting and order change under one lock, so that no reader searches the old order with
        // the new comparison.
        const std::scoped_lock tabellen(tabelmutex);
        hoofdlettergevoelig = waarde;
        opTekst = sorteerOpTekst(teksten);
    });
}

bool ClsTekstlijst::zoekDubbeleTeksten(QString& dubbele)
{
    // Sorting without regard to capitals brings equal texts together, so comparing neighbours is
    // enough. The setting stays off afterwards. The shared lock comes only after this call, which
    // needs `tabelmutex` exclusively.
    zetHoofdlettergevoeligheid(false);
    const std::shared_lock tabellen(tabelmutex);
    for (std::size_t i = 1; i < opTekst.size(); ++i) {
        const QString &eerder = teksten[opTekst[i - 1]].tekst, &later = teksten[opTekst[i]].tekst;
        if (Tekstvolgorde::vergelijk(eerder, later, Tekstvolgorde::negeerHoofdletters) == 0) {
            dubbele = eerder + QStringLiteral(" en ") + later;
            return true;
        }
    }
    return false;
}

// True means that it could not be switched off: `dubbele` names the first pair that differs only
// in capitals, and capitals count again. False means that no such pair was found, or that the list
// is empty and the setting was off already.
bool ClsTekstlijst::schakelHoofdlettergevoeligheidUit(QString& dubbele)
{
    if ((aantal() == 0 && !hoofdlettergevoelig) || !zoekDubbeleTeksten(dubbele))
        return false;
    zetHoofdlettergevoeligheid(true);
    return true;
}
