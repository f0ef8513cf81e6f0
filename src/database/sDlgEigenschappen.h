#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>

class QCheckBox;
template <class Teken> class ClsBestandMetTekstrecords;
namespace Ui
{
class DlgEigenschappen;
}

// Shows the properties of the open tree. Folders and degree are stored by the caller, after OK. The three switches for
// upper and lower case work at once; after Cancel the caller puts them back.
class TDlgEigenschappen : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TDlgEigenschappen(QWidget* eigenaar);
    ~TDlgEigenschappen() override;

    struct Mappen {
        QString materiaal, kwistel[4];
    };
    Mappen mappen() const;
    int verwantschapsgraad() const; // raises when the text is no number

protected:
    void FormShow() override;

private:
    void schakel(QCheckBox* vak, ClsBestandMetTekstrecords<char16_t>& lijst, const QString& melding);

    std::unique_ptr<Ui::DlgEigenschappen> ui;
};
