#pragma once
#include "services/vensters/clsVensterbasis.h"
#include "vensters/installatie.h"
#include <memory>

namespace Ui
{
class DlgAutoUpdate;
}

// Offers the parts of a list that have a newer version, and installs them in one go. In bonus mode it offers the
// list's one package in place of the outdated bonus reports. Made for one offer, and shown modally.
class TDlgAutoUpdate : public ClsVensterbasis
{
    Q_OBJECT
public:
    TDlgAutoUpdate(QWidget* eigenaar, bool bonusModus, Pakketlijst lijst, Herstart herstart);
    ~TDlgAutoUpdate() override;

protected:
    void FormShow() override;

private:
    QString bonustekst() const;
    QString updatetekst() const;
    void ButBijwerkenClick();
    void ButAnnuleerClick();
    void meldMislukte() const;

    std::unique_ptr<Ui::DlgAutoUpdate> ui;
    const bool bonusModus;
    const Pakketlijst lijst;
    const Herstart herstart;
    Pakketlijst installatieLijst;
};
