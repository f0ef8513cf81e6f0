#pragma once
#include "clsThreadPlugin.h"
#include "services/vensters/clsVensterbasis.h"
#include "vensters/installatie.h"
#include <memory>

class QTreeWidgetItem;

namespace Ui
{
class FrmPluginNieuw;
}

// Version management: the program's own parts or the plug-ins, with their versions and information pages. Updates them,
// and installs and removes plug-ins. The list is the main window's; it changes only while a wait box stands.
class TFrmPluginNieuw : public ClsVensterbasis
{
    Q_OBJECT
public:
    TFrmPluginNieuw(QWidget* eigenaar, Pakketlijst& lijst, ClsThreadPlugin::Modus modus, Herstart herstart);
    ~TFrmPluginNieuw() override;

    void vulBoom();
    void pasAlleenLezenAan(QObject*) override {} // nothing here changes the tree

    const ClsThreadPlugin::Modus modus;

Q_SIGNALS:
    void talenVeranderd(bool verwijderd); // the plug-in with the translation files came or went

protected:
    void FormShow() override;
    void FormHide() override;
    void FormDeactivate() override { FormHide(); }
    void FormClose(Sluitactie& actie) override;
    void FormKeyDown(QKeyEvent* gebeurtenis) override;

private:
    // sFrmPluginNieuw.cpp
    void bindControls();
    QTreeWidgetItem* voegKnoopToe(const ClsPlugin& onderdeel, int positie);
    ClsPlugin pluginVanKnoop(const QTreeWidgetItem* knoop) const;
    void TreeChange();
    void toonNieuwsteVersie(const ClsPlugin& onderdeel);
    void toonPagina(const QString& adres);
    void URLChange();
    void ButOpenDialoogClick();
    bool BrowserBeforeNavigate2(const QUrl& url);
    void toonInformatie(const QString& nieuweLocatie);

    // sFrmPluginNieuwActies.cpp
    void ButToevoegenClick();
    void ButVerwijderen1Click();
    void ButBijwerkenClick();
    void installeer(ClsPlugin& pakket);
    void controleerVersies();

    std::unique_ptr<Ui::FrmPluginNieuw> ui;
    Pakketlijst& lijst;
    const Herstart herstart;
    QString locatie; // whose information was shown last: what "Installeer" installs
    bool installatieBezig = false;
};
