#pragma once

#include "platform/core/TaskLock.h"
#include "ui/BackgroundBlur.h"
#include "ui/BaseScene.h"
#include "ui/DialogLayers.h"
#include "ui/HighlightableElements.h"
#include "ui/SceneBindings.h"
#include "ui/UIReferenceManager.h"

namespace client {

/// Owns the canvases, the dialog layers, and the current scene.
class UIManager : public platform::Object {
public:
    static constexpr const char* HomeScene = "LobbyScene";

    /// Takes the canvases from the layout that is loaded at start-up.
    void Init(const SceneBindings& bindings);
    bool IsReady() const { return layers.has_value(); }

    // --- Dialogs
    /// Shows the dialog above all others. If its parameters name a layer, the dialog waits in a queue while another one
    /// is open on that layer or above.
    void ShowDialog(std::shared_ptr<BaseDialogParams> parameters);
    /// Called by each dialog that closes. Shows the next dialog in the queue.
    void OnDialogClosed(const BaseDialog& dialog);
    bool IsDialogOpen() const;
    template <class Dialog> bool IsDialogOpen() const { return FindDialog<Dialog>() != nullptr; }
    template <class Dialog> Dialog* FindDialog() const {
        if (layers)
            for (BaseDialog* dialog : layers->AllFromTop())
                if (auto* match = dynamic_cast<Dialog*>(dialog)) return match;
        return nullptr;
    }
    template <class Params> bool IsDialogQueued() const {
        for (int layer = 0; layers && layer < layers->Count(); ++layer)
            for (const auto& queued : layers->QueuedOn(layer))
                if (dynamic_cast<const Params*>(queued.get())) return true;
        return false;
    }
    void CloseAllDialogs();

    // --- Scenes
    /// Replaces the current scene. Several calls run one after another. Completes when the new scene is on screen.
    platform::Task<platform::Ref<BaseScene>>
    LoadScene(std::string sceneName, std::shared_ptr<BaseSceneArguments> arguments = {}, bool doFade = true);
    BaseScene* ActiveScene() const { return activeScene.Get(); }
    bool IsSceneActive(std::string_view sceneName) const;
    /// Called just before another scene replaces the current one.
    std::function<void()> OnCrossFadeHalfComplete;

    // --- The back key goes to the topmost dialog, or else to the scene. If there is neither, the player is asked
    // whether to quit.
    void OnEscapePressed();
    platform::Task<void> BeginPromptQuit();

    // --- Background
    /// Completes when the background is fully blurred or clear.
    platform::Task<void> ToggleBlurBackground(bool on, bool shouldAnimate = false) {
        return blur->Toggle(on, shouldAnimate);
    }
    const BackgroundBlur& Blur() const { return *blur; }
    /// Blurs the scene and its dialogs, but not system dialogs.
    void BlurAll();
    void UnBlurAll();
    /// Replaces the background with this layout. Returns null if the layout does not exist.
    platform::Node* SetBackground(const std::string& backgroundAsset);
    void ClearBackground();
    /// Whether the ad banner is visible. The ads feature sets the callback.
    bool MainAdBarVisible() const { return IsAdBarVisible && IsAdBarVisible(); }
    std::function<bool()> IsAdBarVisible;
    /// Returns how far the background is enlarged for the screen: 0 on a tall phone, 1 on a tablet.
    float BackgroundScaleFactor() const;

    // --- Other elements on the canvases. The functions return null if the layout does not exist.
    platform::Node* AddHUDElement(const std::string& path);
    platform::Node* AddRawToDialogCanvas(const std::string& path, int layer = BaseDialogParams::TOP_LAYER);
    platform::Node* AddRawToSystemCanvas(const std::string& path);
    const SceneBindings& Canvases() const { return *bindings; }
    /// Hides all canvases except the boot canvas, because the `MainGame` component there must keep running.
    void DisableUI() { ShowCanvases(false); }
    void EnableUI() { ShowCanvases(true); }

    HighlightableElements& Highlightables() { return highlightables; }
    UIReferenceManager& References() { return *references; }

private:
    void ShowCanvases(bool on);
    /// Shows the dialog without queueing. Returns false if its layout does not exist or contains no dialog.
    bool DisplayDialogNow(std::shared_ptr<BaseDialogParams> parameters);
    platform::Task<void> ReplaceScene(std::string sceneName, std::shared_ptr<BaseSceneArguments> arguments);

    platform::Ref<const SceneBindings> bindings;
    std::optional<DialogLayers> layers;
    platform::Ref<BaseScene> activeScene;
    platform::TaskLock::Queue sceneLoads;
    platform::Ref<platform::Node> activeBackground;
    std::shared_ptr<BackgroundBlur> blur = std::make_shared<BackgroundBlur>();
    std::shared_ptr<UIReferenceManager> references = std::make_shared<UIReferenceManager>();
    HighlightableElements highlightables;
};

} // namespace client
