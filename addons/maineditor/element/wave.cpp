/*
 * Looks up the names of a waveform and its bank and splits the stored name into category and text.
 */
#include "addons/maineditor/element/wave.h"

#include "addons/cataloguename.h"
#include "console/zentraimemapi.h"

Wave::Wave(ZentraIMemAPI& memAPI, int bankNumber, int waveNumber) : number(QString::number(waveNumber)) {
    memAPI.getWaveformBankName(bankNumber, bank);
    QString stored;
    memAPI.getWaveformName(bankNumber, waveNumber, stored);
    // Without a stored name the name stays empty and the category keeps its "--".
    if (stored.isEmpty()) return;
    const CatalogueName found(stored);
    name = found.text;
    if (found.hasCategory()) memAPI.getWaveformCategoryShortName(found.main(), category);
}

QString Wave::information(const QString& owner) const {
    return QStringLiteral("%1\n  %2\n  %3 : %4\n  %5\n").arg(owner, category, bank, number, name);
}
