#pragma once
#include "services/vensters/clsVensterbasis.h"

// One picture, as large as its window. It is modeless and frees itself when it closes.
class TFrmViewerFoto : public ClsVensterbasis
{
    Q_OBJECT
public:
    TFrmViewerFoto(QWidget* eigenaar, const QString& pad);

protected:
    void FormShow() override;
    void FormHide() override;
    void FormClose(Sluitactie& actie) override { actie = Sluitactie::geefVrij; }
    void FormKeyDown(QKeyEvent* gebeurtenis) override;
};
