#include "maintenance/clsThreadVeiligheidskopie.h"
#include "database/eigenMappen.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "maintenance/terugzetten.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "platform/vreemdbestand.h"
#include "platform/zipArchief.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "storage/archiefindeling.h"
#include "storage/keursommen.h"
#include "storage/nsDeelbestanden.h"
#include <QRegularExpression>
#include <cerrno>

using namespace Qt::StringLiterals;

namespace
{
struct Gestopt {
};

// Read in one go: a save puts another file under this name at any moment.
void voegHoofdbestandToe(ZipSchrijver& zip, const QString& naam, const QString& pad)
{
    zip.voegToe(naam, Bestandssysteem::inhoudVanBestand(pad), Bestandssysteem::gewijzigdOp(pad));
}

// The automatic copies of a tree, the newest first. What the user called otherwise is his. So are the copies of another
// tree that has the same name, and those that he made of a copy that was restored under its own name.
auto automatischeKopieen(const QString& map, const QString& stamboomnaam, const QByteArray& stamboom)
{
    static const QRegularExpression achterNaam(u"^_[0-9]{12}[b-z]?[.]kwx$"_s);
    auto kopieen = Bestandssysteem::inhoudVanMap(map);
    std::erase_if(kopieen, [&](const Bestandssysteem::Ingang& kopie) {
        return kopie.isMap || kopie.isKoppeling || !kopie.naam.startsWith(stamboomnaam, Qt::CaseInsensitive) ||
               !achterNaam.match(kopie.naam.mid(stamboomnaam.size())).hasMatch() || stamboom.isEmpty() ||
               Archiefindeling::stamboomIn(map + kopie.naam) != stamboom ||
               stamboombestandInVeiligheidskopie(map + kopie.naam) != stamboomnaam + u".kwsb"_s;
    });
    std::stable_sort(kopieen.begin(), kopieen.end(),
                     [](const auto& a, const auto& b) { return a.gewijzigd > b.gewijzigd; });
    return kopieen;
}

bool isHeel(const QString& archief)
{
    try {
        const ZipLezer zip(archief);
        const int nummer = Archiefindeling(zip).stamboom;
        return nummer >= 0 && !zip.lees(nummer, zip.ingangen()[std::size_t(nummer)].grootte).isEmpty();
    } catch (const Exception&) {
        return false;
    }
}
} // namespace

ClsThreadVeiligheidskopie::ClsThreadVeiligheidskopie(ClsDatabase& boom, const QString& archief, bool metMateriaal)
    : ClsThread(u"Veiligheidskopie"_s, Bereik::programma), gevraagd(archief), stamboomnaam(boom.naam),
      stamboompad(boom.stamboompad), logpad(boom.stamboommap + boom.naam + u".log"_s),
      stamboom(Archiefindeling::stamboomVan(boom.header)), isBeschadigd(boom.onvolledig), metMateriaal(metMateriaal),
      bestandsnaam(archief)
{
    if (metMateriaal) {
        eigenMappen = EigenMappen::van(boom);
        maximum = int(boom.materiaal.aantalLeesbaar());
        for (int nummer = 0; nummer < maximum; ++nummer) {
            ClsMateriaalRecord record; // a deleted one too: the last save may still show it
            const int gelezen = boom.materiaal.leesRecordUitDataBestand(record, std::uint32_t(nummer));
            if (gelezen > lrLevend)
                throw Exception(ClsVertaler::vertaal(u"Leesfout in bestand "_s) + boom.materiaal.weergavenaam);
            materiaal.emplace_back(boom.materiaalteksten.leesTekst(record.pad), gelezen == lrLevend);
        }
    }
    Logboek::schrijfLogregel({});
    Logboek::schrijfLogregel(u"Veiligheidskopie maken"_s);
    Logboek::sluitLogbestand();
}

ClsThreadVeiligheidskopie::~ClsThreadVeiligheidskopie()
{
    stopEnWacht();
}

void ClsThreadVeiligheidskopie::Execute()
{
    try {
        if (const QString bezwaar = NsBestand::bezwaarOpenStamboom(gevraagd); !bezwaar.isEmpty())
            throw EInGebruik(bezwaar);
        // The open tree may live on in its work folder while its file is damaged. An archive of that file could not
        // be restored, and would replace a good one or push the oldest out.
        if (!NsBestand::keurStamboom(stamboompad))
            throw Exception(u"Het stamboombestand ontbreekt of is beschadigd. Sla de stamboom eerst op."_s);
        // Made anew it would lie on the hard disk, where a stick was that somebody pulled out.
        if (const QString map = NsBestand::mapUitPad(gevraagd); !Bestandssysteem::mapBestaat(map))
            throw Exception(ClsVertaler::vertaal(u"De map bestaat niet: "_s) + map);
        const std::map<QString, QString> mee = kiesMateriaal();
        kiesNaam();
        while (!gelukt) {
            try {
                schrijfArchief(mee);
                gelukt = true;
            } catch (const EBestandsfout& uitzondering) {
                if (!uitzondering.Message.endsWith(u'(' + Bestandssysteem::reden(ENOSPC) + u')') || !ruimOudsteOp())
                    throw;
            }
        }
    } catch (const Gestopt&) {
        // Nothing is left on disk, and nobody needs to be told.
    } catch (const std::exception& uitzondering) {
        Diagnose::uitzondering(u"ClsThreadVeiligheidskopie::Execute"_s, uitzondering);
        fout = QString::fromUtf8(uitzondering.what());
    }
}

void ClsThreadVeiligheidskopie::schrijfArchief(const std::map<QString, QString>& mee)
{
    ZipSchrijver zip(bestandsnaam);
    for (const auto& [naam, pad] : mee)
        zip.voegToe(naam, pad);
    voegHoofdbestandToe(zip, stamboomnaam + u".kwsb"_s, stamboompad);
    if (Logboek::isLogbestand(logpad)) // a received one may be a link, or a text of the user
        voegHoofdbestandToe(zip, stamboomnaam + u".log"_s, logpad);
    zip.sluit([this](double deel) { toonVoortgang(deel); });
}

// False when none may go: a newer one that is whole has to stay, and a damaged tree pushes no good copy out.
bool ClsThreadVeiligheidskopie::ruimOudsteOp() const
{
    if (!magOudeOpruimen || isBeschadigd)
        return false;
    const QString map = NsBestand::mapUitPad(bestandsnaam);
    const auto kopieen = automatischeKopieen(map, stamboomnaam, stamboom);
    const auto heel =
        std::find_if(kopieen.begin(), kopieen.end(), [&](const auto& kopie) { return isHeel(map + kopie.naam); });
    return std::distance(heel, kopieen.end()) > 1 && Bestandssysteem::verwijder(map + kopieen.back().naam);
}

std::map<QString, QString> ClsThreadVeiligheidskopie::kiesMateriaal()
{
    constexpr qint64 nodigPerTien = 11; // a tenth to spare
    const qint64 vrij = NsBestand::vrijeSchijfruimte(gevraagd);
    qint64 totaal = 0;
    std::map<QString, QString> uit;
    // Why a file can't go along; empty when it can. One picture without rights would cost the whole archive.
    const auto bezwaar = [&](const QString& pad, bool isBezet) -> QString {
        if (isBezet)
            return pad + vertaald(u" bestaat al."_s);
        if (!Bestandssysteem::bestaat(pad))
            return pad + vertaald(u" is niet gevonden."_s);
        if (!Vreemdbestand::magMee(pad, eigenMappen))
            return pad + vertaald(u" is verborgen of een koppeling, of ligt in een map die u niet hebt gekozen bij "
                                  "Stamboom - Eigenschappen."_s);
        try {
            Bestandsstroom(pad, Bestandsstroom::lezen);
        } catch (const EBestandsfout& uitzondering) {
            return uitzondering.Message;
        }
        totaal += Bestandssysteem::grootte(pad);
        return vrij < 0 || 10 * vrij >= nodigPerTien * totaal
                   ? QString()
                   : vertaald(u"Er is te weinig ruimte om al het materiaal in de veiligheidskopie op te nemen"_s);
    };
    for (const auto& [opgeslagen, isInGebruik] : materiaal) {
        toonVoortgang(0);
        const QString naam = Archiefindeling::materiaalnaam(opgeslagen), pad = materiaalpad(opgeslagen);
        const auto ander = uit.find(naam);
        if (naam.isEmpty() || gemist.contains(naam) || (ander != uit.end() && ander->second == pad))
            continue;
        if (const QString reden = bezwaar(pad, ander != uit.end()); reden.isEmpty()) {
            uit[naam] = pad;
        } else if (isInGebruik) {
            gemist.insert(naam);
            if (!overgeslagen.contains(reden)) // a full disk is one for all
                overgeslagen << reden;
        }
    }
    return uit;
}

void ClsThreadVeiligheidskopie::kiesNaam()
{
    const auto heeftGemiste = [this] {
        try {
            const ZipLezer vorige(gevraagd);
            if (!metMateriaal)
                return !Archiefindeling(vorige).materiaal.empty();
            return std::any_of(gemist.begin(), gemist.end(),
                               [&](const QString& naam) { return vorige.zoek(naam) >= 0; });
        } catch (const Exception&) { // there is none, or nobody can restore it
            return false;
        }
    };
    const QByteArray vorige = Archiefindeling::stamboomIn(gevraagd);
    isVanAnder = !vorige.isEmpty() && vorige != stamboom;
    const QString toevoeging = isBeschadigd                    ? u" beschadigd"_s
                               : !isVanAnder && heeftGemiste() ? u" onvolledig"_s
                                                               : QString();
    if (!toevoeging.isEmpty() || isVanAnder)
        bestandsnaam = NsBestand::vrijeNaam(NsBestand::zonderExtensie(gevraagd) + toevoeging + u".kwx"_s);
}

void ClsThreadVeiligheidskopie::toonVoortgang(double deel)
{
    if (Terminated())
        throw Gestopt();
    const auto nu = std::chrono::steady_clock::now();
    if (!opVoortgang || (deel < 1 && nu - getoond < std::chrono::milliseconds(50)))
        return;
    getoond = nu;
    synchroniseer([&] { opVoortgang(qRound(deel * maximum), maximum); });
}

void ClsThreadVeiligheidskopie::rondAf()
{
    Logboek::openLogbestand(logpad);
    if (gelukt) {
        Logboek::leegLogbestand();
        Logboek::schrijfLogregel(u"Handmatige veiligheidskopie maken gereed"_s);
        Logboek::schrijfLogregel(u"=== START LOG STAMBOOM "_s + stamboomnaam + u" ==="_s);
        for (const QString& reden : std::as_const(overgeslagen))
            Logboek::schrijfLogregel(u"Veiligheidskopie maken: [FOUT] "_s + reden);
        QStringList melding;
        if (!gemist.isEmpty())
            melding << vertaald(u"De veiligheidskopie is gemaakt, maar zonder de volgende bestanden:"_s) +
                           u" (%1)\r\n\r\n"_s.arg(gemist.size()) + eersteRegels(overgeslagen);
        if (bestandsnaam != gevraagd)
            melding << vertaald(isBeschadigd ? u"De stamboom is beschadigd. De veiligheidskopie heet daarom:"_s
                                : isVanAnder
                                    ? u"De vorige veiligheidskopie is van een andere stamboom en blijft staan. De "
                                      "nieuwe heet:"_s
                                    : u"De vorige veiligheidskopie heeft foto's of ander materiaal dat in de "
                                      "nieuwe ontbreekt, en blijft staan. De nieuwe heet:"_s) +
                           u"\r\n"_s + bestandsnaam;
        if (!melding.isEmpty())
            toonFout(melding.join(u"\r\n\r\n"_s));
    } else if (!fout.isEmpty()) {
        Logboek::schrijfLogregel(u"Veiligheidskopie maken: [FOUT] "_s + fout);
        toonFout(ClsVertaler::vertaal(u"Het maken van de veiligheidskopie is niet gelukt."_s) + u"\r\n\r\n"_s + fout);
    }
}

QString automatischeKopienaam(const QString& stamboomnaam)
{
    const QString begin = NsKwistelFolder::geefVeiligheidskopieFolder() + stamboomnaam + u'_' +
                          ClsDatum(ClsDatum::vandaag()).datumNaarTekst(dtmJaarMaandDag) +
                          ClsTijd().tijdNaarTekst(tfMinutenAaneen);
    // One of this very minute may be of another tree with the same name, or the one that is being restored.
    QString pad = begin + u".kwx"_s;
    for (char16_t letter = u'b'; letter <= u'z' && Bestandssysteem::bestaat(pad); ++letter)
        pad = begin + letter + u".kwx"_s;
    return pad;
}

void ruimAutomatischeKopieenOp(const QString& nieuwste, const QString& stamboomnaam)
{
    const int behoud = PreferencesBackup.BackupMaximum;
    if (behoud <= 0)
        return;
    const QString map = NsBestand::mapUitPad(nieuwste);
    auto kopieen = automatischeKopieen(map, stamboomnaam, Archiefindeling::stamboomIn(nieuwste));
    std::erase_if(kopieen, [&](const auto& kopie) { return map + kopie.naam == nieuwste; });
    // The clock may have been put back since they were made. The next time the new one must not be the oldest.
    if (!kopieen.empty() && kopieen.front().gewijzigd >= Bestandssysteem::gewijzigdOp(nieuwste))
        Bestandssysteem::zetGewijzigdOp(nieuwste, kopieen.front().gewijzigd.addSecs(2));
    for (std::size_t i = std::size_t(behoud) - 1; i < kopieen.size(); ++i)
        NsBestand::verwijderBestand(map + kopieen[i].naam);
}
