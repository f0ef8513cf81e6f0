/*
 * Turns a version found in a tree file, a plug-in's description, a text or a file's date into four
 * numbers, and compares and prints them. Construction from a file name runs leesVersie, which
 * picks the source by extension. The status tells whether the numbers mean anything: printing as
 * text looks at it, comparing and alsGetal do not. The flag betaBouwnummer decides how a build
 * other than 0 is sorted and shown, so it matters as much as the numbers.
 */
#include "clsKwistelVersie.h"
#include "clsDatabaseHeader.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/diagnose.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/beschrijvingsregels.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "versie.h"
#include <QtEndian>
#include <cstring>

namespace
{
// From this version on versions are numbered with two digits each, and test versions exist.
const ClsKwistelVersie& versie301()
{
    static const ClsKwistelVersie versie(3, 0, 1, 0);
    return versie;
}

// The version number in a tree file of any age; 0 when it has none.
std::uint32_t versiegetalUitStamboom(const QString& pad)
{
    Bestandsstroom bestand(pad, Bestandsstroom::lezen);
    char record[1964];
    const auto woord = [&](qsizetype positie) { return qFromLittleEndian<quint32>(record + positie); };
    // Reads on behind the magic, which is in the record already, so that positie counts from the
    // start of the file. A file shorter than the record gives 0.
    const auto getal = [&](qint64 lengte, qsizetype positie) {
        return bestand.lees(record + 4, lengte - 4) == lengte - 4 ? woord(positie) : 0;
    };
    if (bestand.lees(record, 4) != 4)
        return 0;
    if (woord(0) >= ClsDatabaseHeader::magicRecord1956)
        return getal(sizeof(ClsDatabaseHeader), offsetof(ClsDatabaseHeader, programmaversie));
    if (woord(0) >= ClsDatabaseHeader::magicRecord1964)
        return getal(1964, 916);
    return getal(20 + 4 + 820, 840);
}
} // namespace

ClsKwistelVersie::ClsKwistelVersie(const QString& bestand) : bestandsnaam(bestand), status(nietGelezen)
{
    leesVersie();
}

ClsKwistelVersie::ClsKwistelVersie(std::uint32_t major, std::uint32_t minor, std::uint32_t release, std::uint32_t build)
    : major(major), minor(minor), release(release), build(build)
{
}

ClsKwistelVersie ClsKwistelVersie::uitTekst(const QString& tekst)
{
    ClsKwistelVersie versie(0, 0, 0, 0);
    versie.leesVersietekst(tekst);
    return versie;
}

const ClsKwistelVersie& ClsKwistelVersie::vanProgramma()
{
    static const ClsKwistelVersie versie = [] {
        ClsKwistelVersie eigen = uitTekst(QStringLiteral(KWISTEL_VERSIE));
        eigen.betaBouwnummer = true;
        return eigen;
    }();
    return versie;
}

void ClsKwistelVersie::leesVersie()
{
    if (bestandsnaam == buitenwereld().programmabestand()) {
        // The assignment replaces bestandsnaam too, and that is empty in the version of the
        // running program.
        const QString naam = bestandsnaam;
        *this = vanProgramma();
        bestandsnaam = naam;
        return;
    }
    // Stands until a source has been read successfully: a missing file, an .exe or an exception
    // leaves the version unknown.
    status = onbekend;
    if (!Bestandssysteem::bestaat(bestandsnaam))
        return;
    const QString extensie = NsBestand::extensieUitPad(bestandsnaam).toLower();
    try {
        if (extensie == u".kwb" || extensie == u".kwsb")
            zetVersiegetal(versiegetalUitStamboom(bestandsnaam));
        else if (extensie == u".kplg")
            leesUitPlugin();
        else if (extensie != u".exe") // programs of other systems don't tell theirs
            leesUitBestandsdatum();
    } catch (const Exception& e) { // held by somebody else, or with a version that is none
        Diagnose::uitzondering(QStringLiteral("ClsKwistelVersie::leesVersie"), e);
    }
}

void ClsKwistelVersie::leesUitPlugin()
{
    ClsKwistelVersie versie(0, 0, 0, 0);
    for (const auto& [sleutel, waarde] : leesBeschrijvingsregels(regelsUitBestand(bestandsnaam)))
        if (sleutel == u"version")
            versie = uitTekst(waarde);
    major = versie.major;
    minor = versie.minor;
    release = versie.release;
    build = versie.build;
    betaBouwnummer = build != 0;
    status = bekend;
}

void ClsKwistelVersie::leesUitBestandsdatum()
{
    // Nothing is read from it. Opening raises when the file can't be read, and the version then
    // stays unknown instead of becoming a date.
    const Bestandsstroom leesbaar(bestandsnaam, Bestandsstroom::lezen);
    const QDate datum = Bestandssysteem::gewijzigdOp(bestandsnaam).date();
    major = std::uint32_t(datum.year());
    minor = std::uint32_t(datum.month());
    release = std::uint32_t(datum.day());
    build = 0;
    betaBouwnummer = false;
    status = bekend;
}

void ClsKwistelVersie::leesVersietekst(const QString& tekst)
{
    // Filled first and copied at the end, so an exception leaves the old numbers whole. For 7.2
    // the first round takes 7 and leaves 2, the second finds no dot and takes 2; release and build
    // stay 0.
    std::uint32_t delen[4] = {};
    QStringView rest = tekst;
    for (int i = 0; i < 4 && !rest.isEmpty(); ++i) {
        const qsizetype punt = i < 3 ? rest.indexOf(u'.') : -1; // what follows the third dot is one number
        delen[i] = std::uint32_t(NsTekst::strToInt(punt < 0 ? rest : rest.left(punt)));
        rest = punt < 0 ? QStringView() : rest.mid(punt + 1);
    }
    major = delen[0];
    minor = delen[1];
    release = delen[2];
    build = delen[3];
    betaBouwnummer = false;
    status = bekend;
}

void ClsKwistelVersie::zetVersiegetal(std::uint32_t getal)
{
    if (getal == 0) {
        status = onbekend;
        return;
    }
    const std::uint32_t stap = getal < 10000 ? 10 : 100; // one or two digits for each
    build = getal % stap;
    release = getal / stap % stap;
    minor = getal / stap / stap % stap;
    major = getal / stap / stap / stap % stap;
    status = bekend;
}

std::uint32_t ClsKwistelVersie::alsGetal() const
{
    const std::uint32_t stap = *this > versie301() ? 100 : 10;
    return ((major * stap + minor) * stap + release) * stap + build;
}

QString ClsKwistelVersie::getalAlsTekst() const
{
    return QString::number(alsGetal());
}

QString ClsKwistelVersie::alsVersienummer() const
{
    if (status != bekend)
        return {};
    QString tekst;
    for (const std::uint32_t deel : {build, release, minor})
        if (deel != 0 || !tekst.isEmpty())
            tekst.prepend(u'.' + QString::number(deel));
    return QString::number(major) + tekst;
}

QString ClsKwistelVersie::alsTekst(const QString& alsOnbekend) const
{
    if (status != bekend)
        return alsOnbekend;
    const QString tekst = QStringLiteral("%1.%2").arg(major).arg(minor);
    if (release != 0)
        return tekst + QStringLiteral(" RC %1").arg(release);
    return isVanafVersie301() ? tekst + QStringLiteral(".0.%1 (Beta)").arg(build) : tekst;
}

bool ClsKwistelVersie::isVanafVersie301() const
{
    return betaBouwnummer && (build != 0 || release != 0) && !(*this < versie301());
}

bool ClsKwistelVersie::operator==(const ClsKwistelVersie& ander) const
{
    return major == ander.major && minor == ander.minor && release == ander.release && build == ander.build;
}

int ClsKwistelVersie::vergelijk(const ClsKwistelVersie& ander) const
{
    const auto orde = [](std::uint32_t a, std::uint32_t b) { return a == b ? 0 : a < b ? -1 : 1; };
    if (const int verschil = orde(major, ander.major))
        return verschil;
    if (const int verschil = orde(minor, ander.minor))
        return verschil;
    if (const int verschil = orde(release, ander.release))
        return verschil;
    if ((betaBouwnummer || ander.betaBouwnummer) && (build == 0) != (ander.build == 0))
        return build == 0 ? 1 : -1;
    return orde(build, ander.build);
}

void bepaalVersiesoort(const ClsKwistelVersie& programma)
{
    isRcVersie = programma.release != 0;
    // isVanafVersie301 accepts a release other than 0 as well, so without the first test a release
    // candidate could count as a test version too.
    isTestversie = !isRcVersie && programma.isVanafVersie301();
}
