#pragma once
#include <QPrinter>
#include <memory>

// Stands between the web engine and a printer. The engine lays a page out for the room inside the margins, but then
// draws its picture as large as the whole sheet, so that the right and bottom edges are lost. This printer takes each
// picture and fits it inside the margins of the real one. The engine draws on it from a thread of its own.
class Tussenprinter : public QPrinter
{
public:
    explicit Tussenprinter(QPrinter& echte);
    ~Tussenprinter() override;

    void neemInstellingenOver(); // before each job

    QPaintEngine* paintEngine() const override;
    bool newPage() override { return echte.newPage(); }

    QString neemBezwaar(); // what the print queue had against the last job; empty when it took it

private:
    class Doorgever;
    QPrinter& echte;
    const std::unique_ptr<Doorgever> doorgever;
};
