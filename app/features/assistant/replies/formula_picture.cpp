#include "formula_picture.h"
#include "formulas.h"
#include <QSvgRenderer>

void FormulaPicture::paint(QPainter *painter) {
    const Formula *formula = Formulas::all().find(tex_, display_);
    if (!formula) return;
    QSvgRenderer drawing(QByteArray(formula->svg).replace("currentColor", ink_.name().toLatin1()));
    drawing.render(painter, boundingRect());
}
