#pragma once

#include "utilities/export.h"

#include <QMenu>

class CLayerHandler;

// A screen in layers that the user shows and folds away one by one. A screen widget derives from it; it is
// found by a cast at run time.
class SONORAK_UTILITIES_EXPORT layerBase {
public:
    virtual ~layerBase();

    // Null past the last layer. The screen may move the position, to leave out layers.
    virtual const char* layerName(int& position) = 0;
    virtual bool isLayerFolded(int index) = 0;
    virtual void setLayerFolded(int index, bool folded) = 0;
    // Bit i stands for layer i and is set while that is shown.
    virtual void setLayerBitMask(std::uint32_t mask) = 0;
    virtual std::uint32_t layerBitMask() = 0;
    virtual CLayerHandler* layerHandler() = 0;

    QString componentName; // names the screen in the settings
};

// Builds and runs the layer menu of the screen that owns it, and keeps the screen's default layers.
class SONORAK_UTILITIES_EXPORT CLayerHandler : public QObject {
    Q_OBJECT

public:
    explicit CLayerHandler(QObject* screen);

    // Answers whether the screen has layers.
    bool populateLayerMenu(QMenu* menu, layerBase* layer);
    bool executeLayerMenu(layerBase* layer, const QPoint& globalPosition);
    // Without a stored default, the layers stay as they are.
    void applyDefaultLayering(layerBase* layer);

    // Opens the layer menu where a watched widget is asked for its context menu.
    bool eventFilter(QObject* watched, QEvent* event) override;

public slots:
    void changeLayer(int index);
    void showAll();
    void foldAll();
    void setDefault();

protected:
    // The object or its nearest ancestor that has layers.
    static layerBase* findLayer(QObject* object);
    layerBase* getCurrentLayerBase() const;
    static std::uint32_t getBitMask(layerBase* layer);
    static void setBitMask(layerBase* layer, std::uint32_t mask);

private:
    bool runMenu(QWidget* parent, layerBase* layer, const QPoint& globalPosition);
};

// A list of layers for a screen to keep.
class SONORAK_UTILITIES_EXPORT CLayerData {
public:
    // The name is the widget's own when none is given.
    void appendUILayer(QWidget* widget, bool collapsible, const char* name);

    const QList<QWidget*>& getLayers() const { return m_layers; }
    const QStringList& getLayerNames() const { return m_names; }
    std::uint32_t getCollapsibleMask() const { return m_collapsible; }

private:
    QList<QWidget*> m_layers;
    QStringList m_names;
    std::uint32_t m_collapsible = 0;
};
