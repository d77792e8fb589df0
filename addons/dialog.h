#pragma once

#include "addons/export.h"
#include "host/memapi/ieditorextensions.h"
#include "host/memapi/imemapi.h"
#include "widgets/cbgframe.h"

#include <QPixmap>
#include <QPointer>

#include <array>
#include <functional>
#include <memory>
#include <optional>

class AddOn;
class CExpress;
class ZentraIMemAPI;

// A dialog that lies over the editor's page. While it is shown, the other editor windows get no keys and the
// menu bar is locked. Hiding it, for whatever reason, ends it.
class SONORAK_ADDONS_EXPORT AddOnDialog : public CBgFrame, public IEditorExtensions {
    Q_OBJECT

public:
    enum Effect {
        OnlyCovers,
        EndsChoices,  // an open library and a comparison end, too
        SilencesNotes // besides, the console reports no notes that are played
    };

    AddOnDialog(AddOn& addOn, Effect effect);
    ~AddOnDialog() override;

    // From setMemAPI on.
    ZentraIMemAPI* memAPI() const;

    HRESULT saveState(QVariant*) override { return S_OK; }
    HRESULT restoreState(QVariant*) override { return S_OK; }
    HRESULT setMemAPI(IMemAPI* memAPI) override;
    HRESULT reserved3() override { return E_NOTIMPL; }
    HRESULT ownerAddOn(IGenericEditorPluginInterface** out) override;

protected:
    // What Escape does, and Return and Enter.
    void setKeys(std::function<void()> escape, std::function<void()> enter = {});

    // Reads the console and fills the dialog, before its controls are bound.
    virtual void prepareDialog() {}
    // The last that a shown dialog does.
    virtual void dialogClosing() {}

    // Whether the console has done something; if not, the user is told.
    bool succeeds(HRESULT result);

    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    class Hold;

    const Effect m_effect;
    QPointer<QWidget> m_workspace;
    MemAPIPointer m_memAPI;
    std::unique_ptr<Hold> m_hold; // while shown
};

// Tells the user why a command has failed.
SONORAK_ADDONS_EXPORT void tellFailure(IMemAPI& memAPI, QWidget* parent, HRESULT result, const QString& what);

// Asks before voices replace others in the instrument: those that the console has found there, by their
// names. Where it has got no answer, the user is told, and nothing may be replaced.
SONORAK_ADDONS_EXPORT bool allowsReplacing(QWidget* parent, const std::optional<QStringList>& others);
SONORAK_ADDONS_EXPORT bool allowsReplacing(QWidget* parent, const QString& question);
// The same before all voices of a bank are replaced, in the editor and in the instrument.
SONORAK_ADDONS_EXPORT bool allowsReplacingBank(ZentraIMemAPI& memAPI, QWidget* parent, int bank);

// Has the instrument take the voices that were stored before, unless the user keeps those that it has, and
// tells the user if it doesn't. Who has allowed it already isn't asked. The parent may be gone afterwards.
SONORAK_ADDONS_EXPORT void sendStoredVoices(ZentraIMemAPI& memAPI, QWidget& parent, bool isAllowed = false);

// The ring around a button that Return presses: it fades out and in again every two seconds.
class SONORAK_ADDONS_EXPORT EnterRing : public QObject {
public:
    explicit EnterRing(CExpress& label);

protected:
    void timerEvent(QTimerEvent* event) override;

private:
    CExpress& m_label;
    std::array<QPixmap, 20> m_frames;
    std::size_t m_frame = 0;
};
