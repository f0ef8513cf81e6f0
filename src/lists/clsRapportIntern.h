#pragma once
#include <QString>

// A quick overview without a template. It stands on the caller's stack, on the main thread: the caller appends HTML,
// and leaving the scope stores the page and opens it in a preview. <a href="[JUMP]12"> links to person 12; the style
// sheet has the classes navul, nav, link and hover.
class ClsRapportIntern
{
public:
    // The title is plain text. The kind is that of the preview in the window list, which has only one.
    explicit ClsRapportIntern(const QString& titel, int soort = 22);
    // Shows a failure in the error box. Shows nothing when an exception ends the scope: the page is not complete.
    ~ClsRapportIntern();
    ClsRapportIntern(const ClsRapportIntern&) = delete;
    ClsRapportIntern& operator=(const ClsRapportIntern&) = delete;

    void voegToe(const QString& html); // secret parts of texts go out only when the settings publish them

    QString tekst;

private:
    void schrijfVoet();
    void bewaarEnToon() const;

    int lopendeUitzonderingen;
};
