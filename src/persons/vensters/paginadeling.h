#pragma once
#include "services/instelling.h"
#include <QSplitter>

// A page of the main window in two: a scroll area with the fields, and below it the note. The fields have the height
// that the user gave them, which a setting remembers; the note has the rest.
class Paginadeling : public QSplitter
{
public:
    using QSplitter::QSplitter;

    // Until the user chooses a height, lists or pictures in the upper part get at least this share of the page.
    void onthoudIn(Instellingen::Getal& hoogte, int procent = 70);
    void deelIn(); // after the setting changed, or the note came into sight

protected:
    void resizeEvent(QResizeEvent* gebeurtenis) override;

private:
    Instellingen::Getal* hoogte = nullptr;
    int procentBoven = 0;
};
