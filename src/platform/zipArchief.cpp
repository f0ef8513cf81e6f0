/*
 * Writes and reads ZIP archives through libzip. When writing, voegToe only registers sources;
 * sluit makes the library read and compress them and send the result through Uitvoer into the
 * stream that vervangBestand provides. When reading, the constructor copies the directory into a
 * list whose positions equal libzip's indices, and lees, leesBegin and pakUit take such an index.
 * Exceptions from the stream or the progress callback are stored in Uitvoer while C code is
 * running, and sluit raises them again afterwards.
 */
#include "zipArchief.h"
#include "bestandssysteem.h"
#include "platform/bestandssysteem.h"
#include "stroom.h"
#include "uitzondering.h"
#include <QRegularExpression>
#include <optional>
#include <sys/stat.h>
#include <zip.h>

namespace
{
[[noreturn]] void meld(const QString& wat, zip_t* archief)
{
    throw EBestandsfout(wat + QStringLiteral(" (") + QString::fromUtf8(zip_strerror(archief)) + QLatin1Char(')'));
}

// The best compression takes many times longer and saves little, which shows in large files only.
void zetCompressie(zip_t* archief, zip_int64_t index, qint64 grootte)
{
    constexpr qint64 groot = 4 << 20;
    constexpr zip_uint32_t snel = 1, gewoon = 6;
    // Exactly 4194304 bytes still get level 6; one byte more gets level 1.
    zip_set_file_compression(archief, zip_uint64_t(index), ZIP_CM_DEFLATE, grootte > groot ? snel : gewoon);
}

// Lets the library write into a stream of ours, so that an archive reaches the disk as every other file does.
struct Uitvoer {
    Uitvoer() { zip_error_init(&zipfout); }
    ~Uitvoer() { zip_error_fini(&zipfout); }
    // The library keeps the address of this object as its state, so it must stay in one place.
    Uitvoer(const Uitvoer&) = delete;
    Uitvoer& operator=(const Uitvoer&) = delete;

    zip_int64_t voerUit(void* gegevens, zip_uint64_t lengte, zip_source_cmd_t opdracht)
    {
        switch (opdracht) {
        case ZIP_SOURCE_SUPPORTS:
            return ZIP_SOURCE_SUPPORTS_WRITABLE;
        case ZIP_SOURCE_STAT: // there is no archive yet
            // A read error with ENOENT is how libzip recognises a file that does not exist; with
            // ZIP_CREATE it then begins an empty archive instead of failing.
            zip_error_set(&zipfout, ZIP_ER_READ, ENOENT);
            return -1;
        case ZIP_SOURCE_ERROR:
            return zip_error_to_data(&zipfout, gegevens, lengte);
        case ZIP_SOURCE_WRITE:
            stroom->schrijfPrecies(gegevens, qint64(lengte));
            return zip_int64_t(lengte);
        case ZIP_SOURCE_TELL_WRITE:
            return stroom->positie();
        case ZIP_SOURCE_SEEK_WRITE: {
            // gegevens holds an offset and its starting point. At position 100 of 500 bytes, 20
            // back from the end gives 480; a place outside the file gives -1 and fills zipfout.
            const zip_int64_t plaats = zip_source_seek_compute_offset(
                zip_uint64_t(stroom->positie()), zip_uint64_t(stroom->grootte()), gegevens, lengte, &zipfout);
            return plaats >= 0 && stroom->zoek(plaats) == plaats ? 0 : -1;
        }
        default: // beginning, ending and taking back are left to whoever owns the stream
            return 0;
        }
    }

    static zip_int64_t aanroep(void* zelf, void* gegevens, zip_uint64_t lengte, zip_source_cmd_t opdracht)
    {
        auto* uitvoer = static_cast<Uitvoer*>(zelf);
        try {
            return uitvoer->voerUit(gegevens, lengte, opdracht);
        } catch (...) {
            // The library sees a failed write and can ask for zipfout with ZIP_SOURCE_ERROR; sluit
            // raises the exception itself once zip_close has returned.
            uitvoer->fout = std::current_exception();
            zip_error_set(&uitvoer->zipfout, ZIP_ER_WRITE, EIO);
            return -1;
        }
    }

    Stroom* stroom = nullptr;
    std::function<void(double)> voortgang;
    std::exception_ptr fout; // may not pass through the library: it becomes a request to stop
    zip_error_t zipfout;
};
} // namespace

struct ZipSchrijver::Inhoud {
    QString pad;
    Uitvoer uitvoer;
    zip_t* archief = nullptr;
    std::vector<QByteArray> vastgehouden; // libzip reads its buffers when it closes
};

ZipSchrijver::ZipSchrijver(const QString& pad) : d(std::make_unique<Inhoud>())
{
    d->pad = pad;
    zip_source_t* doel = zip_source_function_create(&Uitvoer::aanroep, &d->uitvoer, nullptr);
    // The source belongs to the archive once this succeeds; after a failure it is still ours and
    // must be freed.
    d->archief = doel ? zip_open_from_source(doel, ZIP_CREATE | ZIP_TRUNCATE, nullptr) : nullptr;
    if (!d->archief) {
        zip_source_free(doel);
        throw EBestandsfout(QStringLiteral("Kan archief niet maken: ") + pad);
    }
}

ZipSchrijver::~ZipSchrijver()
{
    // sluit clears the pointer after success, since zip_close has then freed the archive. d still
    // lives here, so the sources can let go of uitvoer and the buffers.
    if (d->archief)
        zip_discard(d->archief);
}

void ZipSchrijver::voegToe(const QString& naamInArchief, const QString& bestand)
{
    // The contents are read in sluit, so the file must stay in place until then. 0 and -1 stand
    // for the whole file.
    zip_source_t* bron = zip_source_file(d->archief, Bestandssysteem::systeempad(bestand).constData(), 0, -1);
    // Without ZIP_FL_OVERWRITE a name that is already in the archive fails and gives -1. The
    // archive owns bron only after success, hence the free below.
    const zip_int64_t index =
        bron ? zip_file_add(d->archief, naamInArchief.toUtf8().constData(), bron, ZIP_FL_ENC_UTF_8) : -1;
    if (index < 0) {
        zip_source_free(bron);
        meld(QStringLiteral("Kan bestand niet in het archief zetten: ") + bestand, d->archief);
    }
    zip_file_set_mtime(d->archief, zip_uint64_t(index),
                       time_t(Bestandssysteem::gewijzigdOp(bestand).toSecsSinceEpoch()), 0);
    zetCompressie(d->archief, index, Bestandssysteem::grootte(bestand));
}

void ZipSchrijver::voegToe(const QString& naamInArchief, const QByteArray& inhoud, const QDateTime& tijd)
{
    // When the vector grows it moves the QByteArray objects, not their bytes, so the pointers
    // given to libzip earlier stay good.
    d->vastgehouden.push_back(inhoud);
    const QByteArray& vast = d->vastgehouden.back();
    zip_source_t* bron = zip_source_buffer(d->archief, vast.constData(), zip_uint64_t(vast.size()), 0);
    const zip_int64_t index =
        bron ? zip_file_add(d->archief, naamInArchief.toUtf8().constData(), bron, ZIP_FL_ENC_UTF_8) : -1;
    if (index < 0) {
        zip_source_free(bron);
        meld(QStringLiteral("Kan bestand niet in het archief zetten: ") + naamInArchief, d->archief);
    }
    zip_file_set_mtime(d->archief, zip_uint64_t(index), time_t(tijd.toSecsSinceEpoch()), 0);
    zetCompressie(d->archief, index, vast.size());
}

void ZipSchrijver::sluit(const std::function<void(double)>& voortgang)
{
    d->uitvoer.voortgang = voortgang;
    // Steps of 0.002 make some 500 calls for a whole archive. The lambdas capture nothing, since C
    // takes bare function pointers; their state comes in as the last argument.
    zip_register_progress_callback_with_state(
        d->archief, 0.002,
        [](zip_t*, double deel, void* gegevens) {
            auto* uitvoer = static_cast<Uitvoer*>(gegevens);
            try {
                if (uitvoer->voortgang && !uitvoer->fout)
                    uitvoer->voortgang(deel);
            } catch (...) {
                uitvoer->fout = std::current_exception();
            }
        },
        nullptr, &d->uitvoer);
    zip_register_cancel_callback_with_state(
        d->archief, [](zip_t*, void* gegevens) { return int(static_cast<Uitvoer*>(gegevens)->fout != nullptr); },
        nullptr, &d->uitvoer);
    Bestandssysteem::vervangBestand(d->pad, [this](Bestandsstroom& uit) {
        d->uitvoer.stroom = &uit;
        if (zip_close(d->archief) == 0)
            d->archief = nullptr; // else the destructor throws it away
        // Looked at whatever zip_close answered: after a cancel the library knows only that it was
        // cancelled, and voortgang may raise at the last step of a close that succeeds. Raising
        // inside this function keeps vervangBestand from replacing the file.
        if (d->uitvoer.fout)
            std::rethrow_exception(d->uitvoer.fout);
        if (d->archief)
            meld(QStringLiteral("Kan archief niet schrijven: ") + d->pad, d->archief);
    });
}

struct ZipLezer::Inhoud {
    zip_t* archief = nullptr;
    std::vector<Ingang> ingangen;
};

ZipLezer::ZipLezer(const QString& pad) : d(std::make_unique<Inhoud>())
{
    int fout = 0;
    d->archief = zip_open(Bestandssysteem::systeempad(pad).constData(), ZIP_RDONLY, &fout);
    if (!d->archief)
        throw EBestandsfout(QStringLiteral("Kan archief niet openen: ") + pad);
    const zip_int64_t aantal = zip_get_num_entries(d->archief, 0);
    for (zip_int64_t i = 0; i < aantal; ++i) {
        zip_stat_t info;
        // An entry that can't be described still gets an empty place, so that positions stay equal
        // to libzip's indices: when entry 1 of 3 fails, the last is still at 2.
        if (zip_stat_index(d->archief, zip_uint64_t(i), ZIP_FL_ENC_GUESS, &info) == 0)
            d->ingangen.push_back(
                {QString::fromUtf8(info.name), qint64(info.size), QDateTime::fromSecsSinceEpoch(info.mtime)});
        else
            d->ingangen.push_back({});
    }
}

ZipLezer::~ZipLezer()
{
    if (d->archief)
        zip_discard(d->archief);
}

const std::vector<ZipLezer::Ingang>& ZipLezer::ingangen() const
{
    return d->ingangen;
}

int ZipLezer::zoek(const QString& naam) const
{
    // Both names are brought to forward slashes, so "Map\A.txt" finds "map/a.txt". Of several
    // matches the first wins.
    for (size_t i = 0; i < d->ingangen.size(); ++i)
        if (Bestandssysteem::metSchuineStrepen(d->ingangen[i].naam)
                .compare(Bestandssysteem::metSchuineStrepen(naam), Qt::CaseInsensitive) == 0)
            return int(i);
    return -1;
}

namespace
{
using Ingangsstroom = std::unique_ptr<zip_file_t, int (*)(zip_file_t*)>;

Ingangsstroom openIngang(zip_t* archief, int index, const QString& naam)
{
    Ingangsstroom bestand(zip_fopen_index(archief, zip_uint64_t(index), 0), zip_fclose);
    if (!bestand)
        meld(QStringLiteral("Kan niet uitpakken: ") + naam, archief);
    return bestand;
}

void leesIngang(zip_t* archief, int index, const ZipLezer::Ingang& ingang,
                const std::function<void(const char*, qint64)>& ontvanger)
{
    const Ingangsstroom bestand = openIngang(archief, index, ingang.naam);
    std::vector<char> blok(1 << 16);
    // The size in the directory decides whether there is room, so an entry may not be larger than it says.
    for (qint64 rest = ingang.grootte;;) {
        // An entry of 100000 bytes may come as 65536, 34464 and 0. The read after the last byte is
        // needed: it shows whether more follows than ingang.grootte. An early 0 shows that bytes
        // are missing.
        const zip_int64_t n = zip_fread(bestand.get(), blok.data(), blok.size());
        if (n < 0 || n > rest || (n == 0 && rest > 0))
            throw EBestandsfout(QStringLiteral("Kan niet uitpakken: ") + ingang.naam + QStringLiteral(" (beschadigd)"));
        rest -= n;
        if (n == 0)
            return;
        ontvanger(blok.data(), n);
    }
}
} // namespace

QByteArray ZipLezer::leesBegin(int index, qint64 aantal) const
{
    const Ingangsstroom bestand = openIngang(d->archief, index, d->ingangen.at(size_t(index)).naam);
    QByteArray uit(aantal, Qt::Uninitialized);
    qint64 klaar = 0;
    // n begins at 1 only to get in. With 10 asked and 6 present it reads 6, then 0, and the result
    // is cut to 6. A read error ends it the same way, without an exception.
    for (zip_int64_t n = 1; n > 0 && klaar < aantal; klaar += std::max<qint64>(n, 0))
        n = zip_fread(bestand.get(), uit.data() + klaar, zip_uint64_t(aantal - klaar));
    uit.truncate(klaar);
    return uit;
}

QByteArray ZipLezer::lees(int index, qint64 hoogstens) const
{
    QByteArray uit;
    const QString naam = d->ingangen.at(size_t(index)).naam;
    leesIngang(d->archief, index, d->ingangen[size_t(index)], [&](const char* bytes, qint64 n) {
        // Checked before appending, so the result holds at most hoogstens bytes, whatever size the
        // directory gives.
        if (uit.size() + n > hoogstens)
            throw EBestandsfout(QStringLiteral("Bestand in archief is te groot: ") + naam);
        uit.append(bytes, n);
    });
    return uit;
}

namespace
{
// The name as a path below the target folder; nothing when it would leave it.
std::optional<QString> padInMap(const QString& naam)
{
    static const QRegularExpression metSchijf(QStringLiteral("^[A-Za-z]:/"));
    if (naam.startsWith(u'/') || naam.contains(QChar(0)) || naam.contains(metSchijf))
        return {};
    // Expects forward slashes. "a//./b.txt" becomes "a/b.txt" and "a/../b.txt" is refused, but
    // "a..b" passes, for only a whole part equal to ".." counts.
    QStringList delen = naam.split(u'/', Qt::SkipEmptyParts);
    delen.removeAll(QStringLiteral("."));
    if (delen.isEmpty() || delen.contains(QStringLiteral("..")))
        return {};
    return delen.join(u'/');
}

bool isKoppeling(zip_t* archief, int index)
{
    zip_uint8_t systeem = 0;
    zip_uint32_t attributen = 0;
    // Unix keeps the file mode in the upper 16 bits, so octal 120777 there is a link. For other
    // systems those bits need not mean that.
    return zip_file_get_external_attributes(archief, zip_uint64_t(index), 0, &systeem, &attributen) == 0 &&
           systeem == ZIP_OPSYS_UNIX && S_ISLNK(attributen >> 16);
}
} // namespace

QString ZipLezer::pakUit(int index, const QString& map, bool metSubmappen) const
{
    const Ingang& ingang = d->ingangen.at(size_t(index));
    QString naam = Bestandssysteem::metSchuineStrepen(ingang.naam);
    // Settled before padInMap, which drops the final slash.
    const bool isMap = naam.endsWith(u'/');
    if (!metSubmappen) {
        if (isMap)
            return {};
        // "doc/sub/a.txt" becomes "a.txt". Entries with the same last part share one target, and
        // the later replaces the earlier.
        naam = naam.mid(naam.lastIndexOf(u'/') + 1);
    }
    const auto pad = padInMap(naam);
    const QString doel = (map.endsWith(u'/') || map.endsWith(u'\\') ? map : map + u'/') + pad.value_or(QString());
    // A link inside the folder may lead out of it as well.
    if (!pad || !Bestandssysteem::ligtIn(doel, map) || isKoppeling(d->archief, index))
        throw EBestandsfout(QStringLiteral("Het archief bevat een ongeldige bestandsnaam: ") + ingang.naam);
    if (isMap) {
        Bestandssysteem::maakMappen(doel);
        return {};
    }
    Bestandssysteem::maakMappen(doel.left(doel.lastIndexOf(u'/')));
    Bestandssysteem::zetAttributen(doel, Bestandssysteem::normaal);
    Bestandssysteem::vervangBestand(
        doel,
        [&](Bestandsstroom& uit) {
            leesIngang(d->archief, index, ingang, [&](const char* bytes, qint64 n) { uit.schrijfPrecies(bytes, n); });
        },
        Bestandssysteem::bestaat(doel)); // a power cut can cost a file only when there was one
    // Comes after the replacement, because writing the file sets its time anew.
    Bestandssysteem::zetGewijzigdOp(doel, ingang.tijd);
    return *pad;
}
