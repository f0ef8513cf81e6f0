#pragma once
#include "database/clsDatabase.h"
#include "hulp/testboom.h"
#include "reports/clsThreadRapport.h"
#include "services/nsKwistel.h"
#include "settings/rapportmap.h"
#include <QDir>
#include <QFile>
#include <QFileInfo>

// Runs templates on a small tree as the program does, on the report thread, and stands in for the run window.
//
//     Sjabloonproef proef;
//     proef.start = proef.boom.persoon(u"Jan"_s, u"Berg"_s);
//     EXPECT_EQ(proef.draai(u"_SURN._UPPE"_s), u"BERG"_s);
class Sjabloonproef : public IRapportvenster
{
public:
    Testboom boom;
    std::uint32_t start = 0; // 0: an empty person
    int privacy = pfsNietToepassen;
    std::function<void(RapportLoop&)> vooraf; // may change what the run is given

    // Runs the text as "proef.ksj", with a fresh output folder, and answers the log.
    QString draai(const QString& sjabloon)
    {
        log.clear();
        dozen.clear();
        loop = std::make_unique<RapportLoop>();
        loop->rapportSjabloonnaam = schrijf(QStringLiteral("proef.ksj"), sjabloon);
        loop->rapportUitvoermap = maakVerseRapportmap();
        loop->rapportPersonen = {boom->geefPersoon(start)};
        if (vooraf)
            vooraf(*loop);
        ClsThreadRapport werker(*loop, *boom, *this);
        thread = &werker;
        Privacystatus::zetVan(werker.threadId(), privacy);
        werker.wacht();
        thread = nullptr;
        return log;
    }

    // A library or another file beside the template; answers its path.
    QString schrijf(const QString& naam, const QString& inhoud) const
    {
        QFile uit(sjabloonmap + naam);
        QDir().mkpath(QFileInfo(uit).path());
        EXPECT_TRUE(uit.open(QIODevice::WriteOnly));
        uit.write(inhoud.toUtf8());
        return uit.fileName();
    }

    // What the last run has left.
    int status() const { return loop->rapportStatus; }
    QStringList bestanden() const { return QDir(loop->rapportUitvoermap).entryList(QDir::Files, QDir::Name); }
    QString bestand(const QString& naam) const
    {
        QFile in(QDir(loop->rapportUitvoermap).filePath(naam));
        return in.open(QIODevice::ReadOnly) ? QString::fromUtf8(in.readAll()) : QStringLiteral("(geen bestand)");
    }
    QString log;
    QStringList dozen; // "fout: …" and "informatie: …"
    std::unique_ptr<RapportLoop> loop;
    ClsThreadRapport* thread = nullptr; // while it runs

    const QString sjabloonmap = testmap() + QStringLiteral("sjablonen/");

    void toonUitvoer(const QString& tekst) override { log += tekst; }
    void toonFout(const QString& tekst) override { dozen << QStringLiteral("fout: ") + tekst; }
    void toonInformatie(const QString& tekst) override { dozen << QStringLiteral("informatie: ") + tekst; }
};
