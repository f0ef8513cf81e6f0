#pragma once
#include <QFileDialog>

// The choice of the tree file whose notes are imported; modal.
class TDlgAantekeningImport : public QFileDialog
{
public:
    explicit TDlgAantekeningImport(QWidget* eigenaar);
    QString kiesStamboom(); // empty after a cancel
};
