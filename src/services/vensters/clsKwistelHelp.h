#pragma once
#include <QPointer>
#include <QUrl>
#include <QWidget>

// The program's documentation. It opens in a window of its own, at the anchor that bears the number of the control's
// "HelpContext". The pages of resources/help are compiled in; a file in the program folder that is named after the
// program, as a help package brings it, goes before them. In compiled form (.chm) that goes to the user's own reader.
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
    void toonPagina(QUrl adres, int context);

    QPointer<QWidget> helpvenster;
};
