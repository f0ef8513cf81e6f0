#pragma once

class QLineEdit;
class QWidget;
class Veldwacht;

// Makes a field one for dates: it refuses what is no date, and F1 in it tells how to write one.
Veldwacht* maakDatumveld(QLineEdit* veld);
void zetDatumhulp(QWidget* veld); // only the help
