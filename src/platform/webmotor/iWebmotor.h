#pragma once
#include <QString>
#include <QUrl>
#include <functional>

class QPageLayout;
class QPageRanges;
class QPrinter;
class QWidget;

// What a Webweergave needs of the engine that draws its pages. The real engine is a module of its own
// (webmotor.cpp), which shares nothing with the program but this header. For the main thread only.
class IWebmotor
{
public:
    // What the engine tells its owner. None of these may raise.
    struct Luisteraar {
        std::function<bool(const QUrl&)> magNavigeren;
        // Whether a page may get this for itself, or lead to it without a click; `vanWebsite`: the page is on the web.
        std::function<bool(const QUrl&, bool vanWebsite)> magLaden;
        std::function<void(bool terug, bool vooruit)> historieVeranderd;
        std::function<void(const QString& adres)> linkAangewezen;
        std::function<void(bool gelukt)> geladen, afgedrukt;
    };

    virtual ~IWebmotor() = default;
    virtual QWidget* beeld() = 0; // stays the engine's
    virtual void laad(const QUrl& adres) = 0;
    virtual QUrl adres() const = 0;
    virtual void terug() = 0;
    virtual void vooruit() = 0;
    virtual void kopieer() = 0;
    virtual void selecteerAlles() = 0;
    virtual void zoek(const QString& tekst, bool achteruit) = 0;
    virtual void drukAf(QPrinter* printer) = 0; // which must live until `afgedrukt`, and loses its range of sheets
    // As a document with text that can be searched; empty when it failed. There is one at a time: the next, and
    // stopPdf, give up the former, which then never answers.
    virtual void maakPdf(const QUrl& adres, const QPageLayout& blad, const QPageRanges& bladen,
                         const std::function<void(const QByteArray& pdf)>& antwoord) = 0;
    virtual void stopPdf() = 0;
    virtual void geefHtml(std::function<void(const QString&)> antwoord) = 0;
};

// The one function that the module exports. The caller owns the answer.
extern "C" Q_DECL_EXPORT IWebmotor* maakWebmotor(const IWebmotor::Luisteraar& luisteraar);
