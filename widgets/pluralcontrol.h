#pragma once

#include "widgets/bound.h"

// A control on several parameters. Its named address lists theirs, separated by ";"; an empty one keeps its
// place.
class SONORAK_WIDGETS_EXPORT PluralControl : public Bound<QWidget> {
    Q_OBJECT
    BOUND_CONTROL
    Q_PROPERTY(QString undoNamedAddressList READ undoNamedAddressList WRITE setUndoNamedAddressList)

public:
    explicit PluralControl(QWidget* parent, const char* name = nullptr);

    void setNamedAddress(const QString& addresses) override;
    void connectMemAPI() override {} // the notifiers are told of changes

protected:
    const QList<CSimpleNotifier*>& parameters() const { return m_parameters; }
    // Called when there are other ones than before.
    virtual void takeParameters() {}

    // Called when a parameter has changed, unless the control is silent, and when the control is bound.
    virtual void showValues() = 0;
    void showValue(int) override { showValues(); }

    void copyTo(QDataStream& stream) override;
    void resetToDefault(bool) override {}
    void pasteFrom(QDataStream&) override {}

    // The pointer has to be over one of the parameters for information.
    void enterEvent(QEnterEvent* event) override { QWidget::enterEvent(event); }

private:
    QList<CSimpleNotifier*> m_parameters;
};
