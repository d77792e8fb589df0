#pragma once

#include <QApplication>

// The application object of a program that shows the editor. Without a display the program ends here, with
// code 1 and one line that says so.
class EditorProgram {
public:
    EditorProgram(int& argc, char** argv);

private:
    QApplication m_application;
};
