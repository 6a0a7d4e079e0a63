#include "formula_picture.h"
#include "formula_renderer.h"
#include <QSvgRenderer>

void FormulaPicture::paint(QPainter *painter) {
    const Formula *formula = FormulaRenderer::all().find(tex_, display_);
    if (!formula) return;
    QSvgRenderer drawing(QByteArray(formula->svg).replace("currentColor", ink_.name().toLatin1()));
    drawing.render(painter, boundingRect());
}
