#include "zipArchief.h"
#include "bestandssysteem.h"
#include "stroom.h"
#include "uitzondering.h"
#include <QRegularExpression>
#include <optional>
#include <zip.h>

namespace
{
QString metSchuineStreep(QString naam)
{
    return naam.replace(u'\\', u'/');
}

[[noreturn]] void meld(const QString& wat, zip_t* archief)
{
    throw EBestandsfout(wat + QStringLiteral(" (") + QString::fromUtf8(zip_strerror(archief)) + QLatin1Char(')'));
}
} // namespace

struct ZipSchrijver::Inhoud {
    QString pad, tijdelijk;
    zip_t* archief = nullptr;
    std::vector<QByteArray> vastgehouden; // libzip reads its buffers when it closes
};

ZipSchrijver::ZipSchrijver(const QString& pad) : d(std::make_unique<Inhoud>())
{
    d->pad = pad;
    d->tijdelijk = pad + QStringLiteral("~nieuw");
    int fout = 0;
    d->archief = zip_open(Bestandssysteem::systeempad(d->tijdelijk).constData(), ZIP_CREATE | ZIP_TRUNCATE, &fout);
    if (!d->archief)
        throw EBestandsfout(QStringLiteral("Kan archief niet maken: ") + pad);
}

ZipSchrijver::~ZipSchrijver()
{
    if (d->archief)
        zip_discard(d->archief);
}

void ZipSchrijver::voegToe(const QString& naamInArchief, const QString& bestand)
{
    zip_source_t* bron = zip_source_file(d->archief, Bestandssysteem::systeempad(bestand).constData(), 0, -1);
    const zip_int64_t index =
        bron ? zip_file_add(d->archief, naamInArchief.toUtf8().constData(), bron, ZIP_FL_ENC_UTF_8) : -1;
    if (index < 0) {
        zip_source_free(bron);
        meld(QStringLiteral("Kan bestand niet in het archief zetten: ") + bestand, d->archief);
    }
    zip_file_set_mtime(d->archief, zip_uint64_t(index),
                       time_t(Bestandssysteem::gewijzigdOp(bestand).toSecsSinceEpoch()), 0);
}

void ZipSchrijver::voegToe(const QString& naamInArchief, const QByteArray& inhoud, const QDateTime& tijd)
{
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
}

void ZipSchrijver::sluit(const std::function<void(double)>& voortgang)
{
    // An exception may not pass through the library: it becomes a request to stop.
    struct Verslag {
        const std::function<void(double)>& voortgang;
        std::exception_ptr fout;
    } verslag{voortgang, nullptr};
    if (voortgang) {
        zip_register_progress_callback_with_state(
            d->archief, 0.01,
            [](zip_t*, double deel, void* gegevens) {
                auto* v = static_cast<Verslag*>(gegevens);
                try {
                    if (!v->fout)
                        v->voortgang(deel);
                } catch (...) {
                    v->fout = std::current_exception();
                }
            },
            nullptr, &verslag);
        zip_register_cancel_callback_with_state(
            d->archief, [](zip_t*, void* gegevens) { return int(static_cast<Verslag*>(gegevens)->fout != nullptr); },
            nullptr, &verslag);
    }
    const bool gelukt = zip_close(d->archief) == 0;
    if (gelukt)
        d->archief = nullptr; // else the destructor throws it away
    if (verslag.fout) {
        Bestandssysteem::verwijder(d->tijdelijk);
        std::rethrow_exception(verslag.fout);
    }
    if (!gelukt)
        meld(QStringLiteral("Kan archief niet schrijven: ") + d->pad, d->archief);
    if (!Bestandssysteem::vervangDoor(d->pad, d->tijdelijk)) {
        Bestandssysteem::verwijder(d->tijdelijk);
        throw EBestandsfout(QStringLiteral("Kan archief niet schrijven: ") + d->pad);
    }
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
    for (size_t i = 0; i < d->ingangen.size(); ++i)
        if (metSchuineStreep(d->ingangen[i].naam).compare(metSchuineStreep(naam), Qt::CaseInsensitive) == 0)
            return int(i);
    return -1;
}

namespace
{
void leesIngang(zip_t* archief, int index, const QString& naam,
                const std::function<void(const char*, qint64)>& ontvanger)
{
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> bestand(zip_fopen_index(archief, zip_uint64_t(index), 0),
                                                                    zip_fclose);
    if (!bestand)
        meld(QStringLiteral("Kan niet uitpakken: ") + naam, archief);
    std::vector<char> blok(1 << 16);
    for (;;) {
        const zip_int64_t n = zip_fread(bestand.get(), blok.data(), blok.size());
        if (n < 0)
            meld(QStringLiteral("Kan niet uitpakken: ") + naam, archief);
        if (n == 0)
            return;
        ontvanger(blok.data(), n);
    }
}
} // namespace

QByteArray ZipLezer::lees(int index, qint64 hoogstens) const
{
    QByteArray uit;
    const QString naam = d->ingangen.at(size_t(index)).naam;
    leesIngang(d->archief, index, naam, [&](const char* bytes, qint64 n) {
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
    QStringList delen = naam.split(u'/', Qt::SkipEmptyParts);
    delen.removeAll(QStringLiteral("."));
    if (delen.isEmpty() || delen.contains(QStringLiteral("..")))
        return {};
    return delen.join(u'/');
}
} // namespace

void ZipLezer::pakUit(int index, const QString& map, bool metSubmappen) const
{
    const Ingang& ingang = d->ingangen.at(size_t(index));
    QString naam = metSchuineStreep(ingang.naam);
    const bool isMap = naam.endsWith(u'/');
    if (!metSubmappen) {
        if (isMap)
            return;
        naam = naam.mid(naam.lastIndexOf(u'/') + 1);
    }
    const auto pad = padInMap(naam);
    const QString doel = (map.endsWith(u'/') || map.endsWith(u'\\') ? map : map + u'/') + pad.value_or(QString());
    // A link inside the folder may lead out of it as well.
    if (!pad || !Bestandssysteem::ligtIn(doel, map))
        throw EBestandsfout(QStringLiteral("Het archief bevat een ongeldige bestandsnaam: ") + ingang.naam);
    if (isMap) {
        Bestandssysteem::maakMappen(doel);
        return;
    }
    Bestandssysteem::maakMappen(doel.left(doel.lastIndexOf(u'/')));
    Bestandssysteem::zetAttributen(doel, Bestandssysteem::normaal);
    Bestandssysteem::vervangBestand(
        doel,
        [&](Bestandsstroom& uit) {
            leesIngang(d->archief, index, ingang.naam,
                       [&](const char* bytes, qint64 n) { uit.schrijfPrecies(bytes, n); });
        },
        false);
    Bestandssysteem::zetGewijzigdOp(doel, ingang.tijd);
}
