/*
 * Keeps one file of a tree on disk between uses: read-only, with the archive attribute as a
 * lasting copy of the modified flag. initialiseer takes the path and reads that mark back, so it
 * comes before the other methods, which work on the stored path. Writing lifts the read-only
 * attribute and zetAlleenLezen puts it back. Replacing goes through a second file, so that a
 * failure leaves the old contents standing; what an interrupted replacement left behind is cleared
 * up by name.
 */
#include "clsBestandbasis.h"
#include "platform/bestandsslot.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "storage/boomstand.h"

using namespace Bestandssysteem;

void ClsBestandbasis::initialiseer(const QString& pad)
{
    bestandspad = pad;
    Boomstand::telWijziging(bestandsoort);
    const unsigned nu = attributen(pad);
    // The value for a missing file is ruled out first, because its bits say nothing about
    // attributes. The flag is only raised here: a file without the mark leaves it as it was.
    if (nu != Bestandssysteem::ontbreekt && (nu & archief))
        gewijzigd = true;
}

void ClsBestandbasis::vervangDoorGepakt(const QByteArray& bytes)
{
    const QString nieuw = bestandspad + QStringLiteral("$$$");
    try {
        if (!magWijzigen())
            throw Exception(QStringLiteral("Kan bestand niet schrijven: ") + weergavenaam);
        // A leftover from an earlier attempt may be read-only, which would stop the new file from
        // being written over it.
        zetAttributen(nieuw, normaal);
        {
            Bestandsstroom uit(nieuw, Bestandsstroom::maken);
            uit.schrijfPrecies(bytes.constData(), bytes.size());
            uit.rondAf();
        }
        // The stream's block has ended, so the new file is closed before it is renamed. Rights and
        // attributes go on beforehand: the file is complete in every respect once it bears the
        // final name.
        kopieerRechten(bestandspad, nieuw);
        NsBestand::zetBestandsattribuut(bestandspad, alleenLezen | archief); // some disks keep the mark beside the file
        zetAttributen(nieuw, alleenLezen | archief);
        if (!vervangDoor(bestandspad, nieuw))
            throw Exception(metReden(QStringLiteral("Kan bestand niet hernoemen: ") + weergavenaam));
    } catch (...) {
        // Also reached when the change is refused. The old file is still in place, and its mark
        // follows the unchanged modified flag again, undoing the archive bit set above.
        zetAttributen(nieuw, normaal);
        verwijder(nieuw);
        zetAlleenLezen();
        throw;
    }
    gewijzigd = true;
    Boomstand::telWijziging(bestandsoort);
    zetAlleenLezen();
}

// Packing writes the new file as "$$$" and renames it over the old one. Earlier versions moved the old one to "bak"
// first: cut short between the two moves the new file is complete; before that the old one still stands.
void ClsBestandbasis::herstelOnderbrokenPak()
{
    const QString bak = bestandspad + QStringLiteral("bak"), nieuw = bestandspad + QStringLiteral("$$$");
    // The file operation runs while the arguments are evaluated; this only judges its result. A
    // failure is logged and ends the recovery.
    const auto eis = [](bool gelukt, const QString& wat, const char16_t* reden) {
        if (gelukt)
            return;
        const QString fout =
            metReden(QStringLiteral("Bestand %1 niet geïnitialiseerd (%2).").arg(wat, QString::fromUtf16(reden)));
        Logboek::schrijfLogregel(fout);
        throw Exception(fout);
    };
    const auto isEr = [](const QString& pad) { // writable, and still marked as changed when it takes the file's name
        return bestaat(pad) && NsBestand::zetBestandsattribuut(pad, archief);
    };
    // With "bak" and "$$$" but no file, "bak" goes and "$$$" takes the name below. With "bak"
    // alone, it gets its old name back.
    if (isEr(bak)) {
        if (bestaat(bestandspad) || bestaat(nieuw))
            eis(NsBestand::verwijderBestand(bak), weergavenaam, u"bak bestand niet verwijderd");
        else
            eis(NsBestand::hernoemBestand(bak, bestandspad), weergavenaam, u"bak bestand niet hernoemd");
    }
    if (isEr(nieuw)) {
        // Beside an existing file "$$$" may be half written, so it is dropped.
        if (bestaat(bestandspad))
            eis(NsBestand::verwijderBestand(nieuw), bestandspad, u"bak bestand niet verwijderd");
        else
            eis(NsBestand::hernoemBestand(nieuw, bestandspad), weergavenaam, u"$$$ bestand niet hernoemd");
    }
}

void ClsBestandbasis::zetAlleenLezen() const
{
    NsBestand::zetBestandsattribuut(bestandspad, alleenLezen | (gewijzigd ? archief : 0));
}

void ClsBestandbasis::zetSchrijfbaar() const
{
    // The archive bit is set whatever the flag says: if the program stops during the writing, the
    // next initialiseer still finds the file marked as changed.
    NsBestand::zetBestandsattribuut(bestandspad, archief);
}

void ClsBestandbasis::eisAanwezig() const
{
    if (bestaat(bestandspad))
        return;
    Diagnose::fout(QStringLiteral("Bestand ") + bestandspad + QStringLiteral(" is niet aanwezig"));
    throw Exception(ClsVertaler::vertaal(QStringLiteral("Bestand")) + u' ' + bestandspad + u' ' +
                    ClsVertaler::vertaal(QStringLiteral("is niet aanwezig")));
}

// Nothing to do when the file under this name is still the one that is open.
void ClsBestandbasis::zetTerugUit(Stroom* bron) const
{
    const auto* const open = dynamic_cast<const Bestandsstroom*>(bron);
    // For an open file the name alone is not enough, since another file may have taken it. A
    // source that is null or no file stream can only be checked by name.
    if (open ? Bestandsslot::staatOp(open->handle(), systeempad(bestandspad)) : bestaat(bestandspad))
        return;
    if (!bron)
        throw Exception(QStringLiteral("Kan bestand niet terugzetten: ") + bestandspad);
    vervangBestand(bestandspad, [&](Bestandsstroom& nieuw) { nieuw.kopieerVan(*bron); });
    zetAlleenLezen();
    Logboek::schrijfLogregel(bestandspad + QStringLiteral(" was verdwenen of vervangen en is teruggezet"));
}

void ClsBestandbasis::meldGeinitialiseerd() const
{
    if (uitgebreidLoggen)
        Logboek::schrijfLogregel(bestandspad + QStringLiteral(" alias '") + weergavenaam +
                                 QStringLiteral("': initialized"));
}

void ClsBestandbasis::meldNietGeopend(const QString& plaats, const std::exception& fout) const
{
    // Read before anything else, as the calls below may change errno.
    const int foutnummer = errno;
    Diagnose::uitzondering(plaats, fout);
    // Backup tools should leave the tree's own folder alone, which holds the work folder.
    const QString map = NsBestand::bovenliggendeMap(NsBestand::bovenliggendeMap(bestandspad));
    QString melding = NsBestand::foutmeldingBestandOpenen(bestandspad, weergavenaam, map, foutnummer);
    if (!Bestandssysteem::mapBestaat(map))
        melding += QStringLiteral("\r\n\r\n") +
                   ClsVertaler::vertaal(QStringLiteral(
                       "De map van de stamboom is verwijderd, hernoemd of verplaatst, of de schijf is weg. Sla de "
                       "stamboom nu op, zo nodig op een andere plaats."));
    throw EBestandsfout(melding);
}

bool ClsBestandbasis::maakLeegBestand(const QString& plaats) const
{
    if (Bestandssysteem::bestaat(bestandspad))
        return false;
    try {
        // The temporary stream is gone at the end of this statement, so the file is closed before
        // it becomes read-only.
        Bestandsstroom(bestandspad, Bestandsstroom::maken);
    } catch (const Exception& e) {
        Diagnose::uitzondering(plaats, e);
        return false;
    }
    zetAlleenLezen();
    return true;
}
