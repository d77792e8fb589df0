/*
 * Lets a thread wait until the instrument has answered, or until it is clear that it won't. One
 * mutex guards the state, and each change wakes both kinds of waiter: threads that sleep on the
 * condition variable, and the GUI thread, which runs an event loop of its own and looks at the
 * state whenever its dispatcher awakes. expect() has to come before the request goes out, since it
 * would overwrite an answer that is already there.
 */
#include "console/reply.h"

#include "utilities/application.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QFileDialog>
#include <QMessageBox>
#include <QTimer>

#include <optional>

namespace {

// Drops keys, clicks and the wheel, but for the answers to questions.
class InputFilter final : public QObject {
public:
    InputFilter() { qApp->installEventFilter(this); }

    bool eventFilter(QObject* watched, QEvent* event) override {
        switch (event->type()) {
        case QEvent::KeyPress:
        case QEvent::KeyRelease:
        case QEvent::ShortcutOverride:
        case QEvent::Shortcut:
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseButtonDblClick:
        case QEvent::Wheel:
        case QEvent::ContextMenu:
            return watched->isWidgetType() && !isQuestion(static_cast<QWidget*>(watched)->window());
        default:
            return false;
        }
    }

private:
    static bool isQuestion(const QWidget* window) {
        return qobject_cast<const QMessageBox*>(window) || qobject_cast<const QFileDialog*>(window);
    }
};

} // namespace

void Reply::change(State state) {
    {
        const std::lock_guard guard(m_lock);
        // Abandoned is final. A failure counts only while an answer is expected, so a late one
        // doesn't undo an arrival.
        if (m_state == State::Abandoned || (state == State::Failed && m_state != State::Expected)) return;
        m_state = state;
    }
    m_changed.notify_all();
    if (auto* application = QCoreApplication::instance())
        if (auto* dispatcher = QAbstractEventDispatcher::instance(application->thread()))
            dispatcher->wakeUp();
}

void Reply::expect() {
    change(State::Expected);
}

void Reply::arrive() {
    change(State::Arrived);
}

void Reply::fail() {
    change(State::Failed);
}

void Reply::abandon() {
    change(State::Abandoned);
}

bool Reply::isExpected() const {
    const std::lock_guard guard(m_lock);
    return m_state == State::Expected;
}

bool Reply::wait(std::chrono::milliseconds limit, Input input) {
    if (NS_Utilities::mainThreadRunning()) {
        std::optional<InputFilter> filter;
        if (input == Input::Dropped) filter.emplace();
        const auto served = input == Input::Kept ? QEventLoop::ExcludeUserInputEvents : QEventLoop::AllEvents;
        QEventLoop loop; // which also ends with the program
        const auto endWhenArrived = [&] {
            if (!isExpected()) loop.quit();
        };
        // Connected before the state is looked at below, so that an answer between the two still
        // ends the loop.
        QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::awake, &loop,
                         endWhenArrived);
        QTimer::singleShot(limit, &loop, &QEventLoop::quit);
        if (isExpected()) loop.exec(served);
    }
    std::unique_lock guard(m_lock);
    if (!NS_Utilities::mainThreadRunning())
        m_changed.wait_for(guard, limit, [&] { return m_state != State::Expected; });
    // After the time limit the state is still Expected, which gives false.
    return m_state == State::Arrived;
}
