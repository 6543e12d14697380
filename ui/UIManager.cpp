#include "ui/UIManager.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"
#include "platform/sound/Sound.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"
#include "ui/SceneTransition.h"

namespace client {

using platform::Assets;
using platform::Node;
using platform::Ref;
using platform::Task;

namespace {
const platform::Log logger("client.UIManager");
}

void UIManager::Init(const SceneBindings& canvases) {
    bindings = canvases;
    layers.emplace(*canvases.DialogCanvas);
}

// --- Dialogs

void UIManager::ShowDialog(std::shared_ptr<BaseDialogParams> parameters) {
    if (!layers) return parameters->Abandon();
    int& layer = parameters->DialogLayer;
    if (layer == BaseDialogParams::TOP_LAYER) layer = layers->GetNextEmptyLayerOnTop();
    if (layer < 0 || layer >= layers->Count()) {
        logger.Error("No dialog layer {} for {}", layer, parameters->AssetName);
        return parameters->Abandon();
    }
    const bool isOccupied = layers->DialogOn(layer) && !parameters->IsSystemDialog;
    if (isOccupied || layers->HasHigherDialogThanLayer(layer))
        layers->Queue(std::move(parameters));
    else
        DisplayDialogNow(std::move(parameters));
}

void UIManager::DisplayDialogNow(std::shared_ptr<BaseDialogParams> parameters) {
    Stats::Count(StatsAction::popup_opened, {{StatsProp::name, parameters->AssetName}});
    const int layer = parameters->DialogLayer = layers->GetNextEmptyLayerOnTop();
    Node& parent = parameters->IsSystemDialog ? *bindings->SystemCanvas : layers->NodeOf(layer);
    Node* node = Assets::Get().Create(parameters->AssetName, &parent);
    BaseDialog* dialog = node ? node->Get<BaseDialog>() : nullptr;
    if (!dialog) {
        logger.Error("{} is no dialog", parameters->AssetName);
        if (node) platform::Destroy(*node);
        return parameters->Abandon();
    }
    layers->Place(layer, *dialog);
    dialog->PrepareShow(std::move(parameters));

    game::PopupOpenedViewEvent opened;
    opened.set_popup_name(std::string(dialog->Type().name));
    if (ServiceLocator::ViewEvents) ServiceLocator::ViewEvents->RaiseAtEndOfFrame(std::move(opened));
}

void UIManager::OnDialogClosed(const BaseDialog& dialog) {
    Stats::Count(StatsAction::popup_closed, {{StatsProp::name, dialog.BaseParameters().AssetName}});
    if (dialog.BaseParameters().PlayCloseSound) platform::Sound::Get().Play("PopupClose");
    layers->Free(dialog);
    if (auto next = layers->TakeNextWaiting()) DisplayDialogNow(std::move(next));
}

bool UIManager::IsDialogOpen() const { return layers && (layers->DialogOn(0) || layers->HasHigherDialogThanLayer(0)); }

void UIManager::CloseAllDialogs() {
    if (!layers) return;
    for (BaseDialog* dialog : layers->AllFromTop()) dialog->Close();
}

// --- Scenes

bool UIManager::IsSceneActive(std::string_view sceneName) const {
    return activeScene && activeScene->node->Name().starts_with(sceneName);
}

Task<Ref<BaseScene>> UIManager::LoadScene(std::string sceneName, std::shared_ptr<BaseSceneArguments> arguments,
                                          bool doFade) {
    const auto load = [](UIManager& self, std::optional<Task<Ref<BaseScene>>> before, std::string name,
                         std::shared_ptr<BaseSceneArguments> arguments, bool doFade) -> Task<Ref<BaseScene>> {
        if (before) {
            try {
                co_await *before;
            } catch (const std::exception&) {
            } // whoever asked for that scene hears of it
        }
        Ref<SceneTransition> transition;
        const Ref<BaseScene> old = self.activeScene;
        if (old) {
            if (doFade) transition = co_await SceneTransition::CrossFade(std::chrono::seconds(1), platform::black);
            if (self.OnCrossFadeHalfComplete) self.OnCrossFadeHalfComplete();
        }
        Node* node = Assets::Get().Create("SceneElements/" + name + "/" + name, self.bindings->SceneCanvas.Get());
        BaseScene* scene = node ? node->Get<BaseScene>() : nullptr;
        if (!scene) {
            if (transition) WrapErrors(transition->FadeIn());
            throw std::runtime_error("no scene " + name);
        }
        self.activeScene = *scene;
        const auto setup = scene->Setup(std::move(arguments));
        if (old) {
            co_await old->CleanUp();
            platform::Destroy(old->node);
        }
        co_await setup;
        const auto displayed = scene->OnDisplayed();
        if (transition) co_await transition->FadeIn();
        co_await displayed;
        co_return self.activeScene;
    };
    sceneLoad = load(*this, sceneLoad, std::move(sceneName), std::move(arguments), doFade);
    return *sceneLoad;
}

// --- The back key

void UIManager::OnEscapePressed() {
    if (BaseDialog* dialog = layers ? layers->Topmost() : nullptr)
        dialog->OnEscapePressed();
    else if (activeScene)
        activeScene->OnEscapePressed();
    else
        WrapErrors(BeginPromptQuit());
}

Task<void> UIManager::BeginPromptQuit() {
    const bool quit =
        co_await ConfirmDialog::Display(ConfirmDisposition::Warning, Loc::alize(game::General, "quit_prompt_header"),
                                        Loc::alize(game::General, "quit_prompt_body"));
    if (quit) platform::Engine::Get().Quit();
}

// --- Other things

Node* UIManager::AddHUDElement(const std::string& path) {
    return Assets::Get().Create(path, bindings->HUDCanvas.Get());
}
Node* UIManager::AddRawToDialogCanvas(const std::string& path, int layer) {
    return Assets::Get().Create(path, layer == BaseDialogParams::TOP_LAYER ? bindings->DialogCanvas.Get()
                                                                           : &layers->NodeOf(layer));
}
Node* UIManager::AddRawToSystemCanvas(const std::string& path) {
    return Assets::Get().Create(path, bindings->SystemCanvas.Get());
}

} // namespace client
