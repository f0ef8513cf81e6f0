#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <QPointer>
#include <memory>

namespace Ui
{
class FrmHint;
}

// A few lines of text beside the mouse. Who shows it also hides it.
class TFrmHint : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmHint(QWidget* eigenaar = nullptr);
    ~TFrmHint() override;
    // `idle` becomes the program's idle handler when the window takes the focus; it may be empty.
    void toonHint(int links, int boven, std::function<void()> idle, const QString& tekst);

protected:
    void FormActivate() override;

private:
    std::unique_ptr<Ui::FrmHint> ui;
    std::function<void()> idle;
};

inline QPointer<TFrmHint> FrmHint; // made at start-up
