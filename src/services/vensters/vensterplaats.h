#pragma once

class QWidget;
namespace Instellingen
{
struct Dialoogplaats;
struct Vensterplaats;
} // namespace Instellingen

// Three windows keep their left edge under ScreenTop and their top edge under ScreenLeft: the main window, the report
// dialog and the report window.
enum class Plaatsvolgorde { bovenLinks, linksBoven };

// Puts a window where it last stood, on a screen that is still there: in FormShow.
void zetOpPlaats(QWidget* venster, const Instellingen::Vensterplaats& plaats,
                 Plaatsvolgorde volgorde = Plaatsvolgorde::bovenLinks);
// When it hides, closes or another window becomes active. A maximized or minimized window keeps its former place.
void onthoudPlaats(const QWidget* venster, Instellingen::Vensterplaats& plaats,
                   Plaatsvolgorde volgorde = Plaatsvolgorde::bovenLinks);

// The same for a question, which has the size of its content. It comes over the middle of the window that the user is
// in, until he has dragged it elsewhere.
void zetOpPlaats(QWidget* dialoog, const Instellingen::Dialoogplaats& plaats);
void onthoudPlaats(const QWidget* dialoog, Instellingen::Dialoogplaats& plaats);
