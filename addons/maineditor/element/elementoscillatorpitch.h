/*
 * Declares the screen for an element's oscillator, whose visible controls and wave texts depend on
 * the part as well as on the element.
 */
#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_elementoscillatorpitch.h"

// The wave of an element, or of a drum key, and its pitch.
class ElementOscillatorPitch final : public CElementEditor {
    Q_OBJECT

public:
    explicit ElementOscillatorPitch(ScreenHost* host);
    ~ElementOscillatorPitch() override;

    void refresh() override { showWave(); }
    void setLibraryMark(bool open, int element) override;

    QStringList copyExcludeList() override;
    QStringList pasteExcludeList() override;

public slots:
    void widgetShowHide() override;

private:
    void showWave();

    Ui::ElementOscillatorPitch m_ui;
    // Set at the end of the constructor; widgetShowHide() and showWave() read the current values
    // through them.
    CSimpleNotifier *m_waveBank, *m_waveNumber, *m_partOutput, *m_partInsertion;
};
