#pragma once

#include "instrument/panel.h"

#include <QSocketNotifier>

#include <unistd.h>

#include <cstdio>
#include <iostream>

// Lets lines on the standard input be done at the instrument's panel, while the program's windows live on.
class PanelInput {
public:
    explicit PanelInput(SoftwareInstrument& instrument) {
        std::setvbuf(stdin, nullptr, _IONBF, 0); // the notifier doesn't know of lines in a buffer
        QObject::connect(&m_notifier, &QSocketNotifier::activated, [&] {
            std::string line;
            if (!std::getline(std::cin, line)) return m_notifier.setEnabled(false);
            if (!line.empty() && !operate(instrument, line)) std::cout << panelGuide << std::endl;
        });
    }

private:
    QSocketNotifier m_notifier{STDIN_FILENO, QSocketNotifier::Read};
};
