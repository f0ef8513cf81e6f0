/*
 * Checks that a window's place, once stored in a settings record, comes back on another window,
 * and that an unusable stored place is corrected.
 */
#include "services/vensters/vensterplaats.h"
#include "hulp/testomgeving.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QWidget>

using namespace NsProgrammaSettings;

TEST(Vensterplaats, ComesBackWhereItStoodAndOnAScreen)
{
    QWidget venster;
    venster.resize(320, 240);
    venster.move(70, 40);
    onthoudPlaats(&venster, Calendar);
    onthoudPlaats(&venster, ReportScreen, Plaatsvolgorde::linksBoven);
    EXPECT_EQ(Calendar.ScreenTop, 40);
    // With linksBoven the two coordinates change places, so ScreenTop holds the x of 70.
    EXPECT_EQ(ReportScreen.ScreenTop, 70);

    // The maximized size must not replace the 320 by 240 stored above.
    venster.showMaximized();
    onthoudPlaats(&venster, Calendar);
    for (const bool verwisseld : {false, true}) {
        QWidget nieuw;
        if (verwisseld)
            zetOpPlaats(&nieuw, ReportScreen, Plaatsvolgorde::linksBoven);
        else
            zetOpPlaats(&nieuw, Calendar);
        EXPECT_EQ(nieuw.geometry(), QRect(70, 40, 320, 240));
    }

    Calendar.ScreenTop = -500;
    Calendar.ScreenHeight = 10;
    zetOpPlaats(&venster, Calendar);
    EXPECT_GE(venster.y(), 0);
    EXPECT_GE(venster.height(), 150);
}
