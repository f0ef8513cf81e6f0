#pragma once
#include <QPointer>
#include <QUrl>
#include <QWidget>
#include <functional>
#include <memory>

class IWebmotor;
class QLineEdit;
class QPrinter;
class QProgressDialog;

// Shows web pages and local HTML files, with Ctrl+F to search and Ctrl+P to print. A control like any other, for the
// main thread; the engine behind it is loaded when the program first shows a page.
class Webweergave : public QWidget
{
    Q_OBJECT
public:
    explicit Webweergave(QWidget* ouder = nullptr);
    ~Webweergave() override;

    // Asked before each navigation, those of Navigate included; false cancels it. The address is decoded: a marker such
    // as "[JUMP]" stands in it as the page wrote it. The engine waits for the answer, so put off what opens a window.
    std::function<bool(const QUrl& url, const QString& adres)> voorNavigatie;

    // A local page that is printed to a file, from its source: there it must do without the program and its own folder.
    std::function<QByteArray(const QByteArray& broncode, const QUrl& url)> voorPdf;
    // True: a page may not be printed to this file, and the user has been told why.
    std::function<bool(const QString& pad)> weigerPdf;

    // A page of this computer gets files from its own folder only, nothing from the network, and runs no scripts. It
    // leads elsewhere when the user clicks. These are further folders with style sheets for it.
    QStringList ookUit;

    void Navigate(const QUrl& url); // raises when the engine can't be loaded; an empty page needs no engine
    void GoBack();
    void GoForward();
    void sluitPagina();                 // gives back the engine's memory; waits for a page that is being printed
    QUrl url() const { return huidig; } // of the last navigation that went ahead; empty without a page

    // The page as a file: a local one byte for byte, another in UTF-8. The answer may come later, or never when there
    // is no page.
    void geefBroncode(const std::function<void(const QByteArray&)>& antwoord);
    void zoeken();
    void afdrukken();
    void printerInstellen(); // for all pages, until the program ends

    static bool isMotorGeladen();

Q_SIGNALS:
    void historieVeranderd(bool terug, bool vooruit);
    void linkAangewezen(const QString& adres);
    void geladen(bool gelukt);

protected:
    void contextMenuEvent(QContextMenuEvent* gebeurtenis) override;

private:
    void startMotor();
    bool magNavigeren(const QUrl& doel);
    bool magLaden(const QUrl& deel, bool vanWebsite) const;
    void drukAfOpPapier();
    void drukAfNaarPdf(const QString& doel);
    void stopPdf();
    void wachtOpPapier();
    static void wachtOpPrinters();
    void bouwZoekveld();

    std::unique_ptr<IWebmotor> motor;
    QLineEdit* zoekveld;
    QPointer<QProgressDialog> bezig; // while a page is printed to a file
    QAction *actieZoeken, *actieAfdrukken, *actieKopieren, *actieAlles;
    QUrl huidig;
    bool druktAf = false;
};
