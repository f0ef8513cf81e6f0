#pragma once
#include "clsPlugin.h"
#include "clsWwwWrapper.h"
#include "platform/clsThread.h"
#include "services/threadOndersteuning.h"

// What an installation asks of the window that started it; all of it runs on the main thread, and may be empty.
struct Installatievenster {
    ClsPluginCallback downloadVoortgang, bestandVoortgang, pakketVoortgang;
    std::function<void(const QString& naam)> statusTekst;
    std::function<void()> sluitHelp; // so that the help file can be replaced
};

// Fills a list with the installed parts and what their version files say, or installs the packages of a list. The list
// is its starter's, who leaves it alone until the worker has ended.
class ClsThreadPlugin : public ClsThread
{
public:
    enum Modus { alles = 0, programmadelen = 1, invoegtoepassingen = 2, installeren = 3 };

    ClsThreadPlugin(Pakketlijst& lijst, Modus modus, Installatievenster venster);
    ~ClsThreadPlugin() override { stopEnWacht(); }

private:
    void Execute() override;

    // clsThreadPlugin.cpp
    void stelLijstSamen();
    void zoekInvoegtoepassingen(const QString& map);
    void controleerVersie(ClsPlugin& onderdeel);

    // clsThreadPluginInstallatie.cpp
    void installeer();
    void installeerPakket(const ClsPlugin& onderdeel, qint64 pakketPositie);
    QString haalPakket(const ClsPlugin& onderdeel, const QString& map);
    void pakUit(const QString& pakket, const QString& map);

    Pakketlijst& lijst;
    const Modus modus;
    const Installatievenster venster;
};

// Owns the plug-in worker for a window. For the main thread only.
class ClsThreadOndersteuningPlugin : public ThreadOndersteuning
{
public:
    ClsThreadOndersteuningPlugin() : ThreadOndersteuning(QStringLiteral("auto-update")) {}

    // `klaar` comes on the main thread, unless the worker is stopped or waited for. False: one is running already.
    bool start(Pakketlijst& lijst, ClsThreadPlugin::Modus modus, const std::function<void()>& klaar,
               const Installatievenster& venster = {});
    void wacht() { ThreadOndersteuning::wacht(true); }
};
