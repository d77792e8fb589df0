#pragma once

#include <QPainter>
#include <QString>

namespace Art {

// What the panel of a modelled effect lies on: a plate in the colour of the effect, with a drawing of what
// that does to sound, and its title. The background names the effect.
void drawPanelGround(QPainter& painter, const QString& background);

} // namespace Art
