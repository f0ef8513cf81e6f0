#pragma once
#include "services/meldingen.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class DlgVraag;
class DlgVraagInvoer;
} // namespace Ui

// The one box for errors, information and questions. It opens where the user left the last one.
class TDlgVraag : public ClsVensterbasis, public IMeldingen
{
    Q_OBJECT
public:
    explicit TDlgVraag(QWidget* eigenaar = nullptr);
    ~TDlgVraag() override;
    Antwoord toon(const Vraag& vraag) override;

protected:
    void FormShow() override;
    void FormClose(Sluitactie& actie) override;
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;

private:
    void chkRememberAnswerClick(bool aangevinkt);
    void memContentClick();
    bool isDoorgetypt(const QKeyEvent& toets);
    void vulTekst();

    std::unique_ptr<Ui::DlgVraag> ui;
    Vraag vraag;
    bool beantwoord = false;
    bool typt = false; // a text, since the box appeared
};

// Plain boxes, for what goes wrong before start-up has made a TDlgVraag and put it behind the messages.
IMeldingen& eenvoudigeMeldingen();

// Asks for one line of text. An empty answer is refused.
class TDlgVraagInvoer : public ClsVensterbasis
{
    Q_OBJECT
public:
    TDlgVraagInvoer(QWidget* eigenaar, bool alleenCijfers, const QString& vraag, const QString& bijschrift);
    ~TDlgVraagInvoer() override;
    QString antwoord() const;

private:
    void butOKClick();

    std::unique_ptr<Ui::DlgVraagInvoer> ui;
};
