#pragma once
#include <QPointer>
#include <QWidget>

// The program's documentation: a file beside the program, named after it. As HTML it opens in a window of its own, at
// the topic with the number of the control's "HelpContext"; in its compiled form it goes to the user's own reader.
class ClsKwistelHelp
{
public:
    static ClsKwistelHelp& instantie();
    // Closes the help window and lets go of the file, so that a new one can take its place.
    static void sluit();

    // The topic of the control, or of the nearest one around it that has a topic.
    void toonHelpVoorControl(const QObject* control);
    void toonHelp(int context); // 0, and a topic that doesn't exist: the first page

    QWidget* venster() const { return helpvenster; }

private:
    QString helpbestand(const QString& extensie) const; // empty when there is none
    void toonPagina(const QString& bestand, int context);

    QPointer<QWidget> helpvenster;
};
