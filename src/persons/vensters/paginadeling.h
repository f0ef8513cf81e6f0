#pragma once
#include "services/instelling.h"
#include <QSplitter>

// A page of the main window in two: a scroll area with the fields, and below it the note. The fields have the height
// that the user gave them, which a setting remembers; the note has the rest.
class Paginadeling : public QSplitter
{
public:
    using QSplitter::QSplitter;

    void onthoudIn(Instellingen::Getal& hoogte);
    void deelIn(); // after the setting changed, or the note came into sight

protected:
    void resizeEvent(QResizeEvent* gebeurtenis) override;

private:
    Instellingen::Getal* hoogte = nullptr;
};
