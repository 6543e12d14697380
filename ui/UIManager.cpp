#include "ui/UIManager.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/ViewEventBus.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/DialogScreen.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/Loc.h"
#include "ui/SceneTransition.h"
#include "ui/widgets/FoldOut.h"

namespace client {

using platform::Assets;
using platform::Node;
using platform::Ref;
using platform::Task;

namespace {

Node* CreateOn(const Ref<Node>& canvas, const std::string& path) {
    Node* newNode = Assets::Get().Create(path, canvas.Get());
    if (!newNode) logger.Error("Failed to load asset at path {}", path);
    return newNode;
}

void MoveDirectlyAbove(Node& node, const Node& sibling) {
    const int index = sibling.SiblingIndex();
    node.SetSiblingIndex(node.SiblingIndex() < index ? index : index + 1);
}

} // namespace

void UIManager::Init(const SceneBindings& canvases) {
    bindings = canvases;
    layers.emplace(*canvases.DialogCanvas);
    UpdateManager::Register(*references);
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

/// Returns the parent node of system dialogs, and moves it in front of everything else on the canvas.
static Node& SystemDialogs(Node& canvas) {
    Node* dialogs = canvas.Find("SystemDialogs");
    if (!dialogs) dialogs = &AddDialogScreen("SystemDialogs", canvas);
    dialogs->SetAsLastSibling();
    return *dialogs;
}

bool UIManager::DisplayDialogNow(std::shared_ptr<BaseDialogParams> parameters) {
    Stats::Count(StatsAction::popup_opened, {{StatsProp::name, parameters->AssetName}});
    // A dialog above a system dialog has to be a system dialog too, or it would be hidden.
    const BaseDialog* topmost = layers->Topmost();
    parameters->IsSystemDialog |= topmost && topmost->BaseParameters().IsSystemDialog;
    const int layer = parameters->DialogLayer = layers->GetNextEmptyLayerOnTop();
    Node& parent = parameters->IsSystemDialog ? SystemDialogs(*bindings->SystemCanvas) : layers->NodeOf(layer);
    Node* node = Assets::Get().Create(parameters->AssetName, &parent);
    BaseDialog* dialog = node ? node->Get<BaseDialog>() : nullptr;
    if (!dialog) {
        logger.Error("{} is no dialog", parameters->AssetName);
        if (node) platform::Destroy(*node);
        parameters->Abandon();
        return false;
    }
    layers->SetDialog(layer, *dialog);
    // If the dialog's Show function throws, the dialog stays open. So the player can still close it, and the caller
    // gets an answer.
    platform::MainLoop::Get().RunGuarded("showing a dialog", [&] { dialog->PrepareShow(std::move(parameters)); });

    game::PopupOpenedViewEvent opened;
    opened.set_popup_name(std::string(dialog->Type().name));
    if (ServiceLocator::ViewEvents) ServiceLocator::ViewEvents->RaiseAtEndOfFrame(std::move(opened));
    return true;
}

void UIManager::OnDialogClosed(const BaseDialog& dialog) {
    Stats::Count(StatsAction::popup_closed, {{StatsProp::name, dialog.BaseParameters().AssetName}});
    if (dialog.BaseParameters().PlayCloseSound) PlayClip("PopupClose");
    layers->Remove(dialog);
    for (auto next = layers->TakeNextQueued(); next; next = layers->TakeNextQueued())
        if (DisplayDialogNow(std::move(next))) break;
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
    const platform::TaskLock taskLock(sceneLoads);
    co_await taskLock.Acquired();

    Ref<SceneTransition> transition;
    if (activeScene && doFade)
        transition =
            co_await SceneTransition::CrossFade(bindings->DialogCanvas, std::chrono::seconds(1), platform::black);
    std::vector<Task<void>> finalTasks;
    std::exception_ptr failure;
    try {
        co_await ReplaceScene(std::move(sceneName), std::move(arguments));
        finalTasks.push_back(activeScene->OnDisplayed());
    } catch (const std::exception&) {
        failure = std::current_exception();
    }
    // Removes the cover even if loading failed, since the old scene is better than a blank screen.
    if (transition) finalTasks.push_back(transition->FadeIn());
    co_await platform::AllOf(std::move(finalTasks));
    if (failure) std::rethrow_exception(failure);
    co_return activeScene;
}

Task<void> UIManager::ReplaceScene(std::string sceneName, std::shared_ptr<BaseSceneArguments> arguments) {
    const Ref<BaseScene> oldScene = activeScene;
    if (oldScene && OnCrossFadeHalfComplete) OnCrossFadeHalfComplete();
    Node* node = Assets::Get().Create("SceneElements/" + sceneName + "/" + sceneName, bindings->SceneCanvas.Get());
    BaseScene* scene = node ? node->Get<BaseScene>() : nullptr;
    if (!scene) {
        if (node) platform::Destroy(node);
        throw std::runtime_error("no scene " + sceneName);
    }
    activeScene = *scene;
    const auto setup = scene->Setup(std::move(arguments));
    if (oldScene) {
        try {
            co_await oldScene->CleanUp();
        } catch (const std::exception& error) {
            logger.Error("failed to clean up a scene: {}", error.what());
        }
        if (oldScene) platform::Destroy(oldScene->node);
    }
    co_await setup;
}

// --- The back key

void UIManager::OnEscapePressed() {
    if (LoadingScreen::IsShowingAndVisible()) return;
    if (BaseDialog* dialog = layers ? layers->Topmost() : nullptr) {
        if (!FoldOut::CloseIn(*dialog->node)) dialog->OnEscapePressed();
    } else if (activeScene)
        activeScene->OnEscapePressed();
    else
        WrapErrors(BeginPromptQuit());
}

Task<void> UIManager::BeginPromptQuit() {
    // `activeScene` is null during start-up. The dialog must then be a system dialog, since the loading screen covers
    // all others.
    const bool hasTexts = Loc::HasKey(game::General, "quit_prompt_header");
    const bool quit = co_await ConfirmDialog::Display(
        ConfirmDisposition::Warning,
        hasTexts ? Loc::alize(game::General, "quit_prompt_header") : Loc::alize(game::Embedded, "are_you_sure"),
        hasTexts ? Loc::alize(game::General, "quit_prompt_body") : "", {}, {}, !activeScene);
    if (quit) platform::Engine::Get().Quit();
}

// --- Background

void UIManager::BlurAll() {
    MoveDirectlyAbove(*bindings->BlurOverlay, *bindings->DialogCanvas);
    WrapErrors(ToggleBlurBackground(true));
}

void UIManager::UnBlurAll() {
    MoveDirectlyAbove(*bindings->BlurOverlay, *bindings->FeatureBarCanvas);
    WrapErrors(ToggleBlurBackground(false));
}

Node* UIManager::SetBackground(const std::string& backgroundAsset) {
    ClearBackground();
    activeBackground = CreateOn(bindings->BackgroundCanvas, backgroundAsset);
    return activeBackground.Get();
}

void UIManager::ClearBackground() { platform::Destroy(activeBackground); }

float UIManager::BackgroundScaleFactor() const {
    constexpr float MinScaleBackground = 0.003718379f, MaxScaleBackground = 0.006038648f;
    const float scale = bindings->BackgroundCanvas->ToWorld().Scale().x;
    return std::clamp((scale - MinScaleBackground) / (MaxScaleBackground - MinScaleBackground), 0.f, 1.f);
}

// --- Other things

void UIManager::ShowCanvases(bool on) {
    for (Node* canvas : bindings->node->Children())
        if (bindings->BootCanvas != canvas) canvas->SetActive(on);
}

Node* UIManager::AddHUDElement(const std::string& path) { return CreateOn(bindings->HUDCanvas, path); }
Node* UIManager::AddRawToDialogCanvas(const std::string& path, int layer) {
    return CreateOn(layer == BaseDialogParams::TOP_LAYER ? bindings->DialogCanvas : layers->NodeOf(layer), path);
}
Node* UIManager::AddRawToSystemCanvas(const std::string& path) { return CreateOn(bindings->SystemCanvas, path); }

} // namespace client
