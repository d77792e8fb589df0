#pragma once

#include <QPainter>
#include <QString>

#include <vector>

namespace Art {

// What the panel of a modelled effect lies on: a plate in the colour of the effect, with a drawing of what
// that does to sound, and its title. The background names the effect; texts will stand at those places.
void drawPanelGround(QPainter& painter, const QString& background, std::vector<QRectF> texts);

} // namespace Art
