#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class DlgPrivacyFilter;
}

// While the privacy filter is on, every report, list and export first asks whether it applies to this one output. The
// answer becomes the privacy status of the calling thread; a guard puts the old one back when the output is done:
//
//     const Privacystatus::Wacht na(Privacystatus::huidige());
//     if (DlgPrivacyFilter->vraagPrivacyfilter(TDlgPrivacyFilter::rapportvraag, pfsGevraagdNiet))
//         return; // cancelled
class TDlgPrivacyFilter : public ClsVensterbasis
{
    Q_OBJECT
public:
    static const QString rapportvraag, gedcomvraag, splitsvraag;

    explicit TDlgPrivacyFilter(QWidget* eigenaar = nullptr);
    ~TDlgPrivacyFilter() override;

    // True when the user cancelled: nothing may be made then, and the status is as it was. `nietToegepast` becomes the
    // status when the filter is off or not wanted: pfsGevraagdNiet for reports and lists, pfsNietToepassen for exports.
    bool vraagPrivacyfilter(const QString& vraag, int nietToegepast);
    // Again after the preferences changed.
    void toonGrenzen();

protected:
    void FormShow() override;
    void FormClose(Sluitactie& actie) override;

private:
    void wijzigInstellingen();

    std::unique_ptr<Ui::DlgPrivacyFilter> ui;
};

// The one question of the program; made at start-up.
extern TDlgPrivacyFilter* DlgPrivacyFilter;
