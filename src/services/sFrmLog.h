#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <QPointer>
#include <memory>

class QPlainTextEdit;
namespace Ui
{
class FrmLog;
}

// Shows the lines of the log as they are written, while detailed logging is on. The log itself is Logboek.
class TFrmLog : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmLog(QWidget* eigenaar = nullptr);
    ~TFrmLog() override;
    void toon();

private:
    std::unique_ptr<Ui::FrmLog> ui;
};

inline QPointer<TFrmLog> FrmLog; // made at start-up

// Gives a memo the letters and the menu of a log.
void maakLogmemo(QPlainTextEdit* memo);
