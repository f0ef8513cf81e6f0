#pragma once
#include "database/records/clsConditieRecord.h"
#include <QWidget>
#include <memory>
#include <optional>

struct Regelrubriek;

namespace Ui
{
class CmpSelectie;
}

// The editor of one selection rule, a frame for a dialog. It offers only what ClsSelectie can judge.
class TCmpSelectie : public QWidget
{
    Q_OBJECT
public:
    explicit TCmpSelectie(QWidget* ouder = nullptr);
    ~TCmpSelectie() override;

    void zetRegel(const ClsConditieData& regel);
    std::optional<ClsConditieData> regel() const; // null while the value is missing or cannot be read
    void meldOnjuisteWaarde();

private:
    const Regelrubriek& rubriek() const;
    void vulRubrieken();
    void vulVergelijkingen();
    void toonRegel();
    QString bezwaar() const; // what is wrong with the value

    std::unique_ptr<Ui::CmpSelectie> ui;
};
