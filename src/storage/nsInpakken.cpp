#include "nsInpakken.h"
#include "clsDatabaseHeader.h"
#include "clsKwistelVersie.h"
#include "nsDeelbestanden.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/voortgang.h"
#include <QtEndian>
#include <vector>
#include <zlib.h>

// A tree file: the tree record, then for each file a 32-bit length of its name in characters, the name in UTF-16 (in
// old trees single bytes), a 32-bit length of its content in bytes, and the content. In a name "file" stands for the
// tree.

namespace
{
constexpr quint32 langsteNaam = 259;
const QString plaatshouder = QStringLiteral("file");

NsBestand::Inpakvenster inpakvenster;

// The window of one run, when there is one.
class Voortgang
{
public:
    explicit Voortgang(const QString& titel) : venster(inpakvenster ? inpakvenster(titel) : nullptr)
    {
        if (venster)
            venster->zetMaximum(41);
    }
    void stap()
    {
        if (venster)
            venster->stap();
    }

private:
    std::unique_ptr<IVoortgang> venster;
};

QString vervangEerste(QString tekst, const QString& zoek, const QString& vervanging)
{
    const qsizetype plaats = zoek.isEmpty() ? -1 : tekst.indexOf(zoek, 0, Qt::CaseInsensitive);
    return plaats < 0 ? tekst : tekst.replace(plaats, zoek.size(), vervanging);
}

// ---- packing

// The step that failed, as the user reads it.
struct InpakkenMislukt {
    QString melding;
};

[[noreturn]] void mislukt(const QString& melding, const QString& waarbij = {})
{
    throw InpakkenMislukt{ClsVertaler::vertaal(QStringLiteral("Stamboombestand bewaren: [FOUT] ") + melding) + waarbij};
}

template <typename Werk> void bewaakteStap(int nummer, const QString& melding, const QString& waarbij, Werk&& werk)
{
    try {
        werk();
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("TDlgSave::deelbestandenInpakken (%1)").arg(nummer), e);
        mislukt(melding, waarbij);
    }
}

void schrijfGetal(Stroom& naar, quint32 getal)
{
    getal = qToLittleEndian(getal);
    naar.schrijfPrecies(&getal, sizeof getal);
}

// Answers how many bytes came in front of the content.
qint64 pakBestandIn(Bestandsstroom& naar, const KwistelbestandInformatie& deel, const QString& opgeslagen)
{
    std::unique_ptr<Bestandsstroom> bron;
    bewaakteStap(3, QStringLiteral("Kan bestand niet openen "), deel.pad,
                 [&] { bron = std::make_unique<Bestandsstroom>(deel.pad, Bestandsstroom::lezen); });

    Logboek::schrijfUitgebreid(
        QStringLiteral("Lengte bestandsnaam%1 schrijven (%2)").arg(opgeslagen).arg(opgeslagen.size()));
    bewaakteStap(4, QStringLiteral("Kan lengte bestandsnaam niet naar tijdelijk bestand schrijven "), opgeslagen,
                 [&] { schrijfGetal(naar, quint32(opgeslagen.size())); });
    Logboek::schrijfUitgebreid(QStringLiteral("Bestandsnaam %1 schrijven").arg(opgeslagen));
    bewaakteStap(5, QStringLiteral("Kan bestandsnaam niet naar tijdelijk bestand schrijven "), opgeslagen,
                 [&] { naar.schrijfPrecies(opgeslagen.utf16(), opgeslagen.size() * 2); });

    const auto lengte = quint32(bron->grootte());
    Logboek::schrijfUitgebreid(QStringLiteral("Lengte bestand %1 schrijven (%2)").arg(opgeslagen).arg(lengte));
    bewaakteStap(6, QStringLiteral("Kan lengte bestand niet naar tijdelijk bestand schrijven "), opgeslagen,
                 [&] { schrijfGetal(naar, lengte); });
    Logboek::schrijfUitgebreid(QStringLiteral("Bestand %1 schrijven").arg(opgeslagen));
    bewaakteStap(7, QStringLiteral("Kan inhoud bestand niet naar tijdelijk bestand schrijven "), opgeslagen, [&] {
        const qint64 begin = naar.positie();
        naar.kopieerVan(*bron);
        if (naar.positie() - begin != lengte || lengte != deel.grootte)
            throw Exception(QStringLiteral("Schrijffout"));
    });
    return 4 + opgeslagen.size() * 2 + 4;
}

// A family's history stays as private as its owner made it.
std::unique_ptr<Bestandsstroom> maakTijdelijk(const QString& tijdelijk, const QString& doel)
{
    NsBestand::zetBestandsattribuut(tijdelijk, Bestandssysteem::normaal);
    auto stroom = std::make_unique<Bestandsstroom>(tijdelijk, Bestandsstroom::maken);
    if (Bestandssysteem::kopieerRechten(doel, tijdelijk))
        NsBestand::zetBestandsattribuut(tijdelijk, Bestandssysteem::normaal);
    return stroom;
}

void deelbestandenInpakken(const NsBestand::Inpakgegevens& stamboom, const QString& bron, const QString& naam,
                           const QString& doel, const QString& tijdelijk, Voortgang& voortgang)
{
    std::unique_ptr<Bestandsstroom> naar;
    bewaakteStap(1, QStringLiteral("Kan attribuut van _tmp bestand niet aanpassen "), tijdelijk,
                 [&] { naar = maakTijdelijk(tijdelijk, doel); });

    stamboom.record.magic = ClsDatabaseHeader::magicHuidig;
    stamboom.record.programmaversie = ClsKwistelVersie::vanProgramma().alsGetal();
    stamboom.record.persoonsaantal = stamboom.aantalPersonen;
    Logboek::schrijfUitgebreid(QStringLiteral("Stamboomrecord schrijven"));
    bewaakteStap(2, QStringLiteral("Kan stamboomrecord niet naar tijdelijk bestand schrijven"), {},
                 [&] { naar->schrijfPrecies(&stamboom.record, sizeof stamboom.record); });
    voortgang.stap();

    // Whatever was copied must add up to what the open tree says it holds.
    qint64 verwacht = sizeof stamboom.record;
    for (KwistelbestandInformatie deel : NsBestand::geefDeelbestanden(bron, naam, stamboom.grootteVan)) {
        const QString opgeslagen = vervangEerste(NsBestand::bestandsnaamUitPad(deel.pad), naam, plaatshouder);
        if (!stamboom.eigenschappen.isEmpty() && deel.pad.endsWith(u".ini"))
            deel = {stamboom.eigenschappen, std::uint32_t(NsBestand::bestandsgrootte(stamboom.eigenschappen))};
        verwacht += pakBestandIn(*naar, deel, opgeslagen) + deel.grootte;
        voortgang.stap();
    }
    try {
        naar->naarSchijf();
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("TDlgSave::deelbestandenInpakken"), e);
        verwacht = -1;
    }
    if (naar->grootte() != verwacht)
        mislukt(QStringLiteral("Niet alle data is weggeschreven."));
}

void inpakkenMislukt(const QString& melding)
{
    Logboek::schrijfLogregel(melding);
    toonFout(melding);
}

// ---- unpacking

// One file of the tree file. Everything in it may have been made up by somebody else.
class Uitpakker
{
public:
    Uitpakker(Stroom& bron, bool utf16Namen, const QString& naam, const QString& doel)
        : bron(bron), utf16Namen(utf16Namen), stamboomnaam(naam), doel(NsBestand::metScheider(doel))
    {
    }

    // `naamlengte` has been read already.
    bool pakBestandUit(quint32 naamlengte);
    // Until then a power cut could leave files that look complete and are empty.
    bool legVast();

private:
    void maakBestand(quint32 naamlengte);
    void vulBestand();
    QString leesNaam(quint32 lengte);
    quint32 leesGetal();
    bool meld(int stap, const Exception& e, const QString& wat) const;

    Stroom& bron;
    const bool utf16Namen;
    const QString stamboomnaam, doel;
    QString bestandsnaam; // of the present file, or of the one before
    quint32 lengte = 0;
    std::vector<std::unique_ptr<Bestandsstroom>> gemaakt;
};

quint32 Uitpakker::leesGetal()
{
    quint32 getal = 0;
    if (bron.lees(&getal, sizeof getal) != sizeof getal)
        throw Exception(QStringLiteral("Leesfout"));
    return qFromLittleEndian(getal);
}

QString Uitpakker::leesNaam(quint32 aantal)
{
    if (aantal > langsteNaam)
        throw Exception(QStringLiteral("Leesfout"));
    QByteArray bytes(utf16Namen ? aantal * 2 : aantal, Qt::Uninitialized);
    if (bron.lees(bytes.data(), bytes.size()) != bytes.size())
        throw Exception(QStringLiteral("Leesfout"));
    return utf16Namen ? QString(reinterpret_cast<const QChar*>(bytes.constData()), aantal) : NsTekst::vanAnsi(bytes);
}

void Uitpakker::maakBestand(quint32 naamlengte)
{
    const QString opgeslagen = leesNaam(naamlengte);
    Logboek::schrijfUitgebreid(QStringLiteral("Bestandsnaam uitgepakt (%1)").arg(opgeslagen));
    bestandsnaam = vervangEerste(opgeslagen, plaatshouder, stamboomnaam);
    Logboek::schrijfUitgebreid(QStringLiteral("Bestandsnaam bepaald (%1)").arg(bestandsnaam));
    // A bare name: nothing may come outside the folder.
    if (bestandsnaam.isEmpty() || bestandsnaam == u"." || bestandsnaam == u".." || bestandsnaam.contains(u'/') ||
        bestandsnaam.contains(u'\\') || bestandsnaam.contains(u':') || bestandsnaam.contains(QChar(0)))
        throw Exception(QStringLiteral("Ongeldige bestandsnaam"));
    lengte = leesGetal();
    Logboek::schrijfUitgebreid(QStringLiteral("Lengte bestand uitgepakt (%1)").arg(lengte));
    const QString pad = doel + bestandsnaam;
    NsBestand::zetBestandsattribuut(pad, Bestandssysteem::normaal);
    gemaakt.push_back(std::make_unique<Bestandsstroom>(pad, Bestandsstroom::maken));
    Logboek::schrijfUitgebreid(QStringLiteral("Bestand %1 gemaakt").arg(pad));
}

void Uitpakker::vulBestand()
{
    QByteArray blok(std::min<qint64>(lengte, 1 << 20), Qt::Uninitialized);
    for (qint64 rest = lengte; rest > 0;) {
        const qint64 n = bron.lees(blok.data(), std::min<qint64>(rest, blok.size()));
        gemaakt.back()->schrijfPrecies(blok.constData(), n);
        if (n == 0)
            throw Exception(QStringLiteral("Leesfout"));
        rest -= n;
    }
    Logboek::schrijfUitgebreid(QStringLiteral("Bestand %1 uitgepakt").arg(bestandsnaam));
}

bool Uitpakker::meld(int stap, const Exception& e, const QString& wat) const
{
    Diagnose::uitzondering(QStringLiteral("TDlgSave::deelbestandenUitpakken (%1)").arg(stap), e);
    Logboek::schrijfLogregel(
        QStringLiteral("Stamboombestand openen: [FOUT] Kan bestand [%1] %2").arg(bestandsnaam, wat));
    return false;
}

bool Uitpakker::pakBestandUit(quint32 naamlengte)
{
    Logboek::schrijfUitgebreid(QStringLiteral("Lengte bestandsnaam uitgepakt (%1)").arg(naamlengte));
    try {
        maakBestand(naamlengte);
    } catch (const Exception& e) {
        return meld(2, e, QStringLiteral("niet aanmaken"));
    }
    try {
        if (lengte > 0)
            vulBestand();
    } catch (const Exception& e) {
        return meld(3, e, QStringLiteral("niet wegschrijven"));
    }
    NsBestand::zetBestandsattribuut(doel + bestandsnaam, Bestandssysteem::alleenLezen);
    return true;
}

bool Uitpakker::legVast()
{
    try {
        for (const auto& bestand : gemaakt)
            bestand->beginNaarSchijf();
        for (const auto& bestand : gemaakt)
            bestand->naarSchijf();
        return true;
    } catch (const Exception& e) {
        return meld(3, e, QStringLiteral("niet wegschrijven"));
    }
}

bool deelbestandenUitpakken(ClsDatabaseHeader& record, Stroom& bron, const QString& naam, const QString& doel,
                            Voortgang& voortgang)
{
    Logboek::schrijfUitgebreid(QStringLiteral("Stamboomrecord lezen"));
    bron.lees(&record, sizeof record);
    voortgang.stap();

    Uitpakker uitpakker(bron, record.magic >= ClsDatabaseHeader::magicUtf16Namen, naam, doel);
    for (;;) {
        quint32 naamlengte = 0;
        const qint64 gelezen = bron.lees(&naamlengte, sizeof naamlengte);
        if (gelezen == 0)
            return uitpakker.legVast();
        if (gelezen != sizeof naamlengte)
            throw Exception(QStringLiteral("Leesfout"));
        if (!uitpakker.pakBestandUit(qFromLittleEndian(naamlengte)))
            return false;
        voortgang.stap();
    }
}
} // namespace

void NsBestand::zetInpakvenster(Inpakvenster maker)
{
    inpakvenster = std::move(maker);
}

bool NsBestand::pakStamboomIn(const Inpakgegevens& stamboom, const QString& bron, const QString& naam,
                              const QString& doel)
{
    Logboek::schrijfUitgebreid(naam + QStringLiteral(".kwsb inpakken"));
    if (!magWijzigen()) {
        // The record files don't tell their sizes now, and what is in memory could not be saved.
        inpakkenMislukt(ClsVertaler::vertaal(
            QStringLiteral("De stamboom kan niet worden bewaard zolang de alleen-lezen-modus aan staat.")));
        return false;
    }
    // A link to a tree file stays a link, and the new file must lie on the same disk as the old one.
    const QString echt = Bestandssysteem::bestaat(doel) ? Bestandssysteem::canoniek(doel) : doel;
    const QString tijdelijk = echt + QStringLiteral("_tmp");
    {
        Voortgang voortgang(naam + QStringLiteral(".kwsb ") + ClsVertaler::vertaal(QStringLiteral("inpakken")));
        try {
            deelbestandenInpakken(stamboom, bron, naam, echt, tijdelijk, voortgang);
        } catch (const InpakkenMislukt& e) {
            verwijderBestand(tijdelijk);
            inpakkenMislukt(e.melding);
            return false;
        } catch (...) {
            verwijderBestand(tijdelijk);
            throw;
        }
    }
    zetBestandsattribuut(echt, Bestandssysteem::normaal);
    if (!Bestandssysteem::vervangDoor(echt, tijdelijk)) {
        // The new copy is complete: it stays beside the old one.
        inpakkenMislukt(ClsVertaler::vertaal(
                            QStringLiteral("Stamboombestand bewaren: [FOUT] Kan tijdelijk bestand niet hernoemen ")) +
                        tijdelijk);
        return false;
    }
    if (stamboom.isEigenBestand)
        zetAttribuutRecursief(bron, Bestandssysteem::alleenLezen);
    Logboek::schrijfLogregel(QStringLiteral("Stamboombestand bewaard."));
    return true;
}

bool NsBestand::pakStamboomUit(ClsDatabaseHeader& record, const QString& bron, const QString& naam, const QString& doel)
{
    Logboek::schrijfUitgebreid(bron + QStringLiteral(" uitpakken"));
    std::unique_ptr<Bestandsstroom> stroom;
    try {
        stroom = std::make_unique<Bestandsstroom>(bron, Bestandsstroom::lezen);
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("TDlgSave::deelbestandenUitpakken (1)"), e);
        return false;
    }
    Voortgang voortgang(naam + extensieUitPad(bron) + u' ' + ClsVertaler::vertaal(QStringLiteral("uitpakken")));
    const bool gelukt = deelbestandenUitpakken(record, *stroom, naam, doel, voortgang);
    Logboek::schrijfUitgebreid(gelukt ? QStringLiteral("Stamboom uitgepakt")
                                      : QStringLiteral("Stamboom niet correct uitgepakt"));
    return gelukt;
}

QByteArray NsBestand::vingerafdruk(const QString& pad)
{
    try {
        Bestandsstroom bron(pad, Bestandsstroom::lezen);
        const qint64 grootte = bron.grootte();
        qint64 plaats = sizeof(ClsDatabaseHeader);
        std::size_t delen = 0;
        for (; plaats < grootte; ++delen)
            for (const int breedte : {2, 1}) { // over the name, and over the content
                quint32 lengte = 0;
                bron.zoek(plaats);
                bron.leesPrecies(&lengte, sizeof lengte);
                plaats += qint64(sizeof lengte) + qint64(qFromLittleEndian(lengte)) * breedte;
            }
        if (plaats != grootte || delen <= bestandsoorten.size())
            return {};
        QByteArray blok(1 << 18, Qt::Uninitialized);
        uLong som = 0;
        bron.zoek(sizeof(ClsDatabaseHeader));
        for (qint64 n; (n = bron.lees(blok.data(), blok.size())) > 0;)
            som = ::crc32(som, reinterpret_cast<const Bytef*>(blok.constData()), uInt(n));
        return QByteArray::number(grootte) + ' ' + QByteArray::number(quint64(som), 16);
    } catch (const Exception&) {
        return {};
    }
}
