#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>
#include <optional>

namespace Ui
{
class DlgPrivacyFilter;
}

// While the privacy filter is on, every report, list and export first asks whether it applies to this one output.
// Asking changes nothing: who asked puts the answer in force around the work itself, and around nothing else:
//
//     const auto filter = DlgPrivacyFilter->vraagPrivacyfilter(TDlgPrivacyFilter::rapportvraag, pfsGevraagdNiet);
//     if (!filter)
//         return; // cancelled
//     const Privacystatus::Wacht hier(*filter);
class TDlgPrivacyFilter : public ClsVensterbasis
{
    Q_OBJECT
public:
    static const QString rapportvraag, gedcomvraag, splitsvraag;

    explicit TDlgPrivacyFilter(QWidget* eigenaar = nullptr);
    ~TDlgPrivacyFilter() override;

    // The privacy status for the output; none when the user cancelled, and then nothing may be made. It is
    // `nietToegepast` when the filter is off or not wanted: pfsGevraagdNiet for reports and lists, pfsNietToepassen for
    // exports.
    std::optional<int> vraagPrivacyfilter(const QString& vraag, int nietToegepast);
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
