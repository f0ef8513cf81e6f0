#pragma once
#include "reports/debugger/vensters/qscintilla.h"
#include "services/nsTekstbestand.h"
#include <QSet>

// One page of the template editor: the text of a file with its colours and the marks in its gutter. The debugger's
// book of pages owns it. Lines count from 1.
class Sjabloonmemo : public QsciScintilla
{
    Q_OBJECT
public:
    // `functies` are the names to colour as functions of the template; they must outlive the page.
    explicit Sjabloonmemo(const QSet<QString>& functies);

    // Both raise when the disk refuses, and change nothing then. A file keeps its encoding and its line ends.
    void laad(const QString& pad);
    void bewaar(const QString& pad);
    const QString& bestandsnaam() const { return naam; } // empty for a new page
    bool isVervangen() const; // another program has changed the file since it was read or saved
    // Edited since it was read or saved, even when that was undone. `isModified` tells whether the text differs.
    bool isGewijzigd() const { return gewijzigd; }

    int cursorregel() const;
    QString woordBijCursor() const;
    void gaNaarRegel(int regel); // nothing when there is no such line
    void vergrendel(bool vast);
    void kleurOpnieuw(); // after a change of the functions

    int zetBreekpunt(int regel); // answers the handle for `regelVanMerk`
    bool heeftBreekpunt(int regel) const;
    void wisBreekpunt(int regel);
    void wisBreekpunten();
    int regelVanMerk(int merk) const { return markerLine(merk) + 1; } // 0 when the mark is gone
    void zetLoopregel(int regel);                                     // where the run stands; 0: nowhere here

Q_SIGNALS:
    void gootGeklikt(int regel);

protected:
    void keyPressEvent(QKeyEvent* toets) override;

private:
    void bouwGoot();
    void kiesStyler();
    void kleurAchtergrond();
    void merkGewijzigdeRegels(int positie, int soort, int nieuweRegels);
    void vulWoordAan();
    void toonParameterhint();

    const QSet<QString>& functies;
    QString naam;
    QByteArray opSchijf; // the file as it was read or saved
    eTekstcodering codering = tcUtf8;
    bool gewijzigd = false;
};
