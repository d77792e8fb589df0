/*
 * Puts shortened copies of the clipboard's content back on it, an empty one among them, and
 * expects the window to refuse them.
 */
#pragma once

#include "addons/maineditor/mainwindow.h"

#include <QApplication>
#include <QClipboard>
#include <QMimeData>

#include <gtest/gtest.h>

// What is on the clipboard now can be pasted only as a whole.
inline void expectNoDamagedCopyIsPasted(const MainEditorIEditorExtensions& window) {
    const QMimeData* data = QApplication::clipboard()->mimeData();
    const QString format = data->formats().value(0);
    // Taken before the loop, since replacing the clipboard's content may delete what data points
    // to.
    const QByteArray whole = data->data(format);
    ASSERT_FALSE(whole.isEmpty());
    // 200 bytes give a step of 5, hence cuts to 0, 5 and so on up to 195; the whole is left out.
    for (qsizetype length = 0; length < whole.size(); length += 1 + whole.size() / 50) {
        auto* cut = new QMimeData;
        cut->setData(format, whole.first(length));
        QApplication::clipboard()->setMimeData(cut);
        EXPECT_FALSE(window.canPaste()) << "cut to " << length << " of " << whole.size();
    }
}
