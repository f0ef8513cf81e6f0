#pragma once
#include <QSize>
#include <QString>
#include <vector>

// The pictures and other media of a person while a template runs. They live for one token or one walk and are used by
// the report thread only. A picture that can't be read is a note for the developers, never a message in the report.

class ClsDatabase;
class ClsPersoon;
class Exportbestanden;
struct ClsSjabloonParserData;

class ClsSjabloonMemo
{
public:
    ClsSjabloonMemo(const QString& pad, const QString& titel);

    // The first of these three that is called decides the output name; later calls do nothing.
    // Copies the file into the folder, a picture that browsers don't show as JPEG; without `alleSoorten` only a
    // picture. Nothing comes along from outside the user's own folders, nor what is called a picture and isn't one.
    // Answers what to tell the user when the disk refused it.
    QString exporteer(bool alleSoorten, const QString& map, Exportbestanden& bestanden, const QStringList& eigenMappen);
    // `alsKopie`: what the report calls it already, if it does.
    void bepaalNaamZonderKopie(const QString& alsKopie);
    void bepaalNaamOngewijzigd();

    const QString& uitvoernaam() const { return naam; }
    // -1 until one of the first two has read the picture.
    int geefBreedte() const { return maat.width(); }
    int geefHoogte() const { return maat.height(); }

    static QString veiligeNaam(QString bestandsnaam); // fit for a web page

    const QString pad;
    const QString titel;

private:
    enum Soort { bitmap = 1, jpeg, gif, andereAfbeelding, overig };
    static Soort soortVanExtensie(const QString& extensie);
    bool toontBrowser() const; // or it is no picture
    void load();
    bool bewaarAlsJpeg(const QString& doel) const;

    const QString bestandsnaam;
    const Soort soort;
    QString naam;
    QSize maat;
    bool besloten = false;
};

class ClsSjabloonMemoList
{
public:
    enum Publicatie { nietGepubliceerd = 0, gepubliceerd = 1 };

    // Appends the media that belong to one of the events (tokens; none: to any), those of facts and relations only for
    // the current one. Without `alleSoorten` only photos.
    void vul(const ClsDatabase& boom, const ClsSjabloonParserData& data, const ClsPersoon& persoon,
             const std::vector<int>& gebeurtenissen, bool alleSoorten, Publicatie publicatie);
    void vulPubliek(const ClsDatabase& boom, const ClsPersoon& persoon); // those whose type is known

    std::vector<ClsSjabloonMemo> memos;
};
