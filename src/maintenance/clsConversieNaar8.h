#pragma once
#include "storage/clsDatabaseHeader.h"
#include <QString>
#include <memory>

class Bestandsstroom;

// Who shows a conversion. Texts are translated.
class IConversievenster
{
public:
    virtual ~IConversievenster() = default;
    virtual void toonStap(const QString& stap) = 0;
    virtual void toonBestand(const QString& bestand) = 0;
    virtual void toonVoortgang(int positie, int maximum) = 0; // within that file
    virtual void bestandGereed() = 0;
};

// Converts a tree file of version 7.2 in its place, on the main thread, and leaves an archive of the old file and a log
// beside it. The tree is unpacked in a folder of its own, where its two media files are rewritten; the tree file is
// replaced in one step at the very end, so that it is always the old one or the new one.
class ClsConversieNaar8
{
public:
    ClsConversieNaar8(const QString& stamboompad, IConversievenster* venster); // the window may be null
    ~ClsConversieNaar8();

    bool Execute(); // false: the tree file is as it was, and the user has been told

private:
    void converteer();
    void openLog();
    void schrijfLog(const QString& text = {});
    void stap(const QString& text);
    void maakVeiligheidskopie() const;
    static ClsDatabaseHeader nieuweHeader(const ClsDatabaseHeader& oud);
    void controleerDeelbestanden() const;
    void converteerMateriaal();
    void converteerMateriaalkoppelingen();
    void beginBestand(const QString& logregel, const QString& bestand);

    const QString pad, basis, naam; // the tree file; without its extension; without its folder too
    IConversievenster* const venster;
    QString werkpad; // how the path of every unpacked file begins
    QString terzijde;
    std::unique_ptr<Bestandsstroom> logbestand;
};
