/*
 * Packs a small tree with the packing dialog registered and lets the packing callback look whether
 * that dialog is on screen. Its state can be observed only from there, while the work runs;
 * afterwards no such window may remain.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include "storage/sDlgOpslaan.h"
#include <QtWidgets>

TEST(Opslaan, VensterIsErAlleenTijdensHetInpakken)
{
    const auto zoekVenster = [] {
        TDlgOpslaan* gevonden = nullptr;
        for (QWidget* venster : QApplication::topLevelWidgets())
            if (auto* dit = qobject_cast<TDlgOpslaan*>(venster))
                gevonden = dit;
        return gevonden;
    };
    const QString basis = testmap() + QStringLiteral("Familie");
    Bestandssysteem::vervangBestand(basis + QStringLiteral(".ini"), QByteArray("[Tree]"));
    for (const Bestandsoort& soort : bestandsoorten)
        Bestandssysteem::vervangBestand(NsBestand::deelbestand(basis, soort.soort), QByteArray(), false);

    TDlgOpslaan::registreer();
    int gezien = 0;
    ClsDatabaseHeader record;
    const auto kijk = [&](eKwistelbestand) {
        TDlgOpslaan* const venster = zoekVenster();
        if (venster && venster->isVisible()) {
            ++gezien;
            EXPECT_EQ(venster->windowTitle(), u"Familie.kwsb inpakken");
            // A request to close must have no effect while packing: the dialog still has to be
            // visible on the next line.
            venster->close();
            EXPECT_TRUE(venster->isVisible());
            EXPECT_EQ(venster->findChild<QProgressBar*>()->value(), 1); // the tree record
        }
        return 0u;
    };
    EXPECT_TRUE(NsBestand::pakStamboomIn({record, 0, kijk}, testmap(), QStringLiteral("Familie"),
                                         testmap() + QStringLiteral("uit.kwsb")));
    NsBestand::zetInpakvenster({});
    // Calls without a visible dialog are not counted, so a window that appears too late also makes
    // this number too low.
    EXPECT_EQ(gezien, 48);
    EXPECT_EQ(zoekVenster(), nullptr);
}
