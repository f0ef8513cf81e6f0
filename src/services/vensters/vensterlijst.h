#pragma once

class ClsVensterbasis;

// The kinds of windows, as the window list, its icons and the reopening of windows number them.
enum class eVenstersoort : unsigned {
    geen = 0, // not listed
    hoofdvenster = 1,
    personenlijst = 2,
    samenvatting = 3,
    kalender = 4,
    onderhoud = 5,
    fotoviewer = 6,
    log = 7,
    controle = 8,
    wizardControle = 9,
    aantekeningen = 10,
    stamboomzoeker = 12,
    verwantschap = 13,
    groepen = 14,
    rapporten = 15,
    zoekresultaat = 16,
    plugin = 17,
    onlineMonitor = 18,
    materiaal = 19,
    feiten = 20,
    instellingen = 21,
    preview = 22,
    sjabloondebugger = 23,
};

// Who keeps the list of open windows. A window with a kind tells it when it is shown, activated and hidden, and
// when F9 is pressed in it; no window does so itself.
class IVensterlijst
{
public:
    virtual ~IVensterlijst() = default;
    virtual void voegVensterToe(ClsVensterbasis* venster, eVenstersoort soort) = 0;
    virtual void selecteerVenster(ClsVensterbasis* venster) = 0;
    virtual void verwijderVenster(ClsVensterbasis* venster) = 0;
    virtual void brengVensterNaarVoren() = 0; // the list itself
};

// Null: none.
void zetVensterlijst(IVensterlijst* lijst);
