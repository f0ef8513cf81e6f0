#pragma once
#include "services/vensters/clsVensterbasis.h"

// Asks what to do with a file that lies outside the media folder. Its modal result is a Materiaalbeheer::Kopieermodus,
// or mrAnnuleer.
class TDlgMateriaalNietInVoorkeurLokatie : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TDlgMateriaalNietInVoorkeurLokatie(QWidget* eigenaar);
};
