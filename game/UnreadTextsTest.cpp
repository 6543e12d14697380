// Somebody curious plays for days with the settings and the service that players get, and touches what he has touched
// least. A text that he never reads may belong to something that nobody can meet: `tools/trial unread_texts`.
#include "ads/videos/RewardedVideo.h"
#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "economy/store/Store.h"
#include "game/GameTest.h"
#include "lobby/notifications/PushNotificationPromptDialog.h"
#include "match/board/BoardLayout.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/QuibbletsGameboard.h"
#include "platform/core/Files.h"
#include "platform/input/Hits.h"
#include "platform/input/Input.h"
#include "platform/widgets/Button.h"
#include "platform/widgets/ScrollView.h"
#include "platform/widgets/TextField.h"
#include "services/reporting/Reporting.h"
#include "services/TestService.h"
#include "state/FeatureHooks.h"
#include "ui/dialogs/ShareDialog.h"
#include "ui/localization/LocalizationManager.h"

namespace client {
namespace {

using platform::Input, platform::Node, platform::Seconds, platform::Vec2;
using TextKey = std::pair<game::LocalizationSheet, std::string>;

/// Notes what is asked for.
class ReadTexts : public ILocalizationManager {
public:
    ReadTexts(std::shared_ptr<ILocalizationManager> texts, std::set<TextKey>& read)
        : texts(std::move(texts)), read(read) {}

    platform::Task<bool> EarlyInit(std::filesystem::path folder) override { return texts->EarlyInit(folder); }
    platform::Task<bool> Init() override { return texts->Init(); }
    bool IsFullyLoaded() const override { return texts->IsFullyLoaded(); }
    std::string Localize(const TextRequest& request, std::optional<std::string_view> otherwise) const override {
        read.emplace(request.sheet, FormatKey(request.key));
        return texts->Localize(request, otherwise);
    }
    std::vector<std::pair<std::string, std::string>>
    LocalizeForAllLanguages(const TextRequest& request, std::optional<std::string_view> otherwise) const override {
        return texts->LocalizeForAllLanguages(request, otherwise);
    }
    bool HasKey(game::LocalizationSheet sheet, std::string_view key) const override {
        return texts->HasKey(sheet, key);
    }
    std::vector<std::string> GetSupportedLocales() const override { return texts->GetSupportedLocales(); }
    const game::LocalizationSet* GetActiveLocSet() const override { return texts->GetActiveLocSet(); }

private:
    std::shared_ptr<ILocalizationManager> texts;
    std::set<TextKey>& read;
};

class CuriousPlayer : TestService, public GameTest {
public:
    explicit CuriousPlayer(int seed) : dice(seed) {
        game::FeatureHooks::AreLessonsOff = false;
        Open();
    }
    ~CuriousPlayer() override { game::FeatureHooks::AreLessonsOff = true; }

    void Visit(int touches) {
        for (; touches > 0; --touches) {
            try {
                dice.Next(2) ? GoOn() : Explore();
            } catch (const platform::DriveError&) { // covered, or gone meanwhile
                GoBack();
            }
            if (engine->IsQuitting()) Open();
            Read();
        }
    }
    /// Meanwhile he has played a few matches.
    void ComeBackTomorrow() {
        game::LivePlayer& player = *GameState::Player;
        constexpr int turns = 15;
        game::IncTurnsCompletedForFeatures(player, turns);
        player.record.set_turns_completed(player.record.turns_completed() + turns);
        game::SetCounter(player, "MatchesStarted", game::GetCounterValue(player, "MatchesStarted") + 3);
        constexpr std::chrono::hours away(15);
        host.SetClockOffset(backend::Id((platform::MainLoop::Get().RealTime() + away).count()));
        ComeBackAfter(away);
        Read();
    }

    std::set<TextKey> read;

private:
    void TestBody() override {}

    /// As in a window, where the game itself stands in for the phone.
    void Open() {
        Start();
        ShowConsentSheets();
        ShowMessageSheets();
        ShowStoreSheets();
        ShowShareSheets();
        ShowAdPlates();
    }
    void Rest() { engine->RunUntilIdle(Seconds(5)); }
    /// Each start of the game makes its texts anew.
    void Read() {
        auto& texts = ServiceLocator::LocalizationManager;
        const std::shared_ptr<ILocalizationManager> now = texts;
        if (now && !std::dynamic_pointer_cast<ReadTexts>(now)) texts = std::make_shared<ReadTexts>(now, read);
    }
    void GoBack() {
        ServiceLocator::UI->OnEscapePressed();
        Rest();
    }

    /// What leads on: through dialogs, into a match and through its turns.
    void GoOn() {
        if (driver.IsShown("InputText")) driver.Find("InputText")->Get<platform::TextField>()->SetText("Albert");
        for (const char* button : {"take", "claim", "OKButton", "guest", "save", "StartGameBtn", "ContinueButton",
                                   "tutorialRematchButton", "rematchButton", "random", "PlayButton"})
            if (driver.IsShown(button)) return Touch(button);
        if (ServiceLocator::UI->IsDialogOpen() || !ShownBoard()) return GoBack();
        if (!PlaceOne()) Touch("SubmitButton");
    }
    void Touch(const char* name) {
        driver.Tap(name);
        Rest();
    }
    bool PlaceOne() {
        const Node& board = *ShownBoard()->node;
        for (const auto& letter : board.Get<TurnLetters>()->On(LetterPlace::Tray))
            for (const auto* tile : board.Get<BoardLayout>()->Tiles())
                if (letter->isDraggable && tile->IsLetterCell() && !tile->IsSolved() && !tile->AttachedLetter() &&
                    tile->IsAnswer(letter->Letter())) {
                    driver.Drag(letter->node->Name(), tile->node->Name());
                    Rest();
                    return true;
                }
        return false;
    }

    void Explore() {
        struct Touchable {
            int touched;
            std::string name;
            Vec2 middle;
        };
        std::vector<Touchable> all;
        const Vec2 screen = engine->ScreenSize();
        for (const Node* root : engine->Roots())
            for (const auto* button : root->GetAllBelow<platform::Button>()) {
                const Vec2 middle = MiddleOf(*button->node);
                const Node* top = button->node->IsActiveInTree() && button->IsInteractable() &&
                                          platform::Rect{0, 0, screen.x, screen.y}.Contains(middle)
                                      ? platform::TopNodeAt(middle)
                                      : nullptr;
                if (!top || !(top->IsWithin(*button->node) || button->node->IsWithin(*top))) continue;
                std::string name = button->node->Path();
                std::erase_if(name, [](unsigned char c) { return std::isdigit(c); }); // cells are alike
                all.push_back({touched[name] * 4 + dice.Next(6), std::move(name), middle});
            }
        if (all.empty() || dice.Next(12) == 0) return GoBack();
        if (dice.Next(6) == 0) return Scroll();
        const Touchable& chosen = *std::ranges::min_element(all, {}, &Touchable::touched);
        ++touched[chosen.name];
        Swipe(chosen.middle, {});
    }
    void Scroll() {
        std::vector<const platform::ScrollView*> all;
        for (const Node* root : engine->Roots())
            for (const auto* view : root->GetAllBelow<platform::ScrollView>())
                if (view->node->IsActiveInTree()) all.push_back(view);
        if (all.empty()) return;
        const auto& view = *all[std::size_t(dice.Next(int(all.size())))];
        const float way = dice.Next(3) ? 700.f : -700.f; // mostly on
        Swipe(MiddleOf(*view.node), view.vertical ? Vec2{0, way} : Vec2{-way, 0});
    }
    void Swipe(Vec2 from, Vec2 way) {
        constexpr int frames = 8;
        Input& input = Input::Get();
        input.Press(0, from);
        for (int i = 1; i <= frames && way != Vec2(); ++i) {
            engine->Step();
            input.Move(0, from + way * (float(i) / frames));
        }
        engine->Step();
        input.Release(0);
        Rest();
    }
    Vec2 MiddleOf(const Node& node) const {
        const auto corners = node.WorldCorners();
        return engine->WorldToScreen((corners[0] + corners[2]) * .5f);
    }

    Random dice;
    std::map<std::string, int> touched;
};

/// By the file that names them.
void PrintUnread(const std::set<TextKey>& read) {
    namespace fs = std::filesystem;
    std::map<std::string, std::string> unread; // where each stands
    for (const auto& [name, sheet] : EditorLocalizationManager().AllStrings().sheets()) {
        game::LocalizationSheet number{};
        (void)game::LocalizationSheet_Parse(name, &number);
        for (const auto& [key, text] : sheet.phrases())
            if (!read.contains({number, key})) unread.emplace(key, "(put together, or named nowhere)");
    }
    const fs::path sources = fs::canonical(platform::AssetsFolder()).parent_path();
    for (auto entry = fs::recursive_directory_iterator(sources); entry != fs::end(entry); ++entry) {
        const std::string name = entry->path().lexically_relative(sources);
        if (entry->is_directory() && (name == "build" || name.starts_with('.') || name == "devtools"))
            entry.disable_recursion_pending();
        const std::string ending = entry->path().extension(), stem = entry->path().stem();
        const bool isForPlayers = !stem.ends_with("Test") && !stem.ends_with("Samples") && !stem.ends_with("DevTools");
        if (!isForPlayers || (ending != ".cpp" && ending != ".xml" && ending != ".json")) continue;
        const std::string text = platform::ReadFile(entry->path()).value_or("");
        for (std::size_t begin = 0, end; (end = text.find('"', begin)) != text.npos; begin = end + 1) {
            const std::string literal = text.substr(begin, end - begin);
            if (const auto found = unread.find(literal.substr(literal.rfind('/') + 1)); found != unread.end())
                found->second = name;
        }
    }
    std::map<std::string, std::vector<std::string>> byFile;
    for (const auto& [key, file] : unread) byFile[file].push_back(key);
    for (const auto& [file, keys] : byFile) fmt::print("{}: {}\n", file, fmt::join(keys, " "));
    std::fflush(stdout); // the log writes there too
}

const Trial unreadTexts("unread_texts", 1, 800, [](int seed, int rounds) {
    CuriousPlayer player(seed);
    for (int i = 1; i <= rounds; ++i) {
        player.Visit(10);
        if (i % 40 == 0) player.ComeBackTomorrow();
    }
    if (rounds > 5) PrintUnread(player.read);
    return fmt::format("{} visits", rounds);
});

} // namespace
} // namespace client
