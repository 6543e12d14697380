#pragma once

#include "ui/BaseScene.h"
#include "ui/DialogLayers.h"
#include "ui/SceneBindings.h"

namespace client {

/// Owns what is always there: the canvases, the dialog layers, and the one scene that is shown.
class UIManager : public platform::Object {
public:
    static constexpr const char* HomeScene = "LobbyScene";

    /// Takes over the canvases of the boot layout.
    void Init(const SceneBindings& bindings);
    bool IsReady() const { return layers.has_value(); }

    // --- Dialogs
    /// Shows the dialog, or lets it wait while one lies on its layer or above.
    void ShowDialog(std::shared_ptr<BaseDialogParams> parameters);
    /// Called by each dialog that closes. The next one that waits may come up.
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
            for (const auto& waiting : layers->WaitingOn(layer))
                if (dynamic_cast<const Params*>(waiting.get())) return true;
        return false;
    }
    void CloseAllDialogs();

    // --- Scenes
    /// Replaces the scene, one load at a time. Ends once the new one is on screen.
    platform::Task<platform::Ref<BaseScene>>
    LoadScene(std::string sceneName, std::shared_ptr<BaseSceneArguments> arguments = {}, bool doFade = true);
    BaseScene* ActiveScene() const { return activeScene.Get(); }
    bool IsSceneActive(std::string_view sceneName) const;
    /// Half-way through a fade, when the old scene is covered.
    std::function<void()> OnCrossFadeHalfComplete;

    // --- The back key reaches the top dialog, else the scene, else asks whether to quit.
    void OnEscapePressed();
    platform::Task<void> BeginPromptQuit();

    // --- Other things on the canvases; null when there is no such layout.
    platform::Node* AddHUDElement(const std::string& path);
    platform::Node* AddRawToDialogCanvas(const std::string& path, int layer = BaseDialogParams::TOP_LAYER);
    platform::Node* AddRawToSystemCanvas(const std::string& path);
    const SceneBindings& Canvases() const { return *bindings; }

private:
    void DisplayDialogNow(std::shared_ptr<BaseDialogParams> parameters);

    platform::Ref<const SceneBindings> bindings;
    std::optional<DialogLayers> layers;
    platform::Ref<BaseScene> activeScene;
    std::optional<platform::Task<platform::Ref<BaseScene>>> sceneLoad; // the latest; the next one waits for it
};

} // namespace client
