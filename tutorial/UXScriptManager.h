#pragma once

#include "platform/scene/Signal.h"
#include "state/FeatureHooks.h"
#include "tutorial/UXScriptDriver.h"
#include "ui/ScreenView.h"

namespace client {

/// Decides which lesson runs, and when. Screens ask at fixed moments whether one begins; one runs at a time. That a
/// lesson is over is all that is remembered of it.
class UXScriptManager : public platform::Object {
public:
    /// For tests of lessons: other players of tests know the game.
    static inline bool& areLessonsOff = game::FeatureHooks::AreLessonsOff;

    void Init();
    /// Every frame.
    void Update();

    /// What a screen says of the moment, for lessons that ask for more than its kind. On the board: the number of the
    /// player's turn, and the level.
    struct Moment {
        game::UxScriptContext context;
        int contextParamInt = -1;
        std::string contextParamStr;
        int contextParamInt2 = -1;
        bool operator==(const Moment&) const = default;
    };
    /// Begins the first lesson that fits the moment. Whether there was one.
    bool LookForAndStartScripts(const Moment& moment);
    /// Begins the first lesson that fits the moment, and ends with it. Whether there was one.
    platform::Task<bool> Teach(Moment moment);
    void BeginUXScript(int scriptEtid);
    bool IsScriptActive() const { return driver != nullptr; }
    int ActiveScript() const { return driver ? driver->ScriptEtid() : 0; }

    void ForceCompleteCurrentScript();
    /// While all that it has changed on the screen is still there. It comes again.
    void LeaveLesson();
    /// The player knows the game: all lessons are over for good.
    platform::Task<bool> SkipTutorial(bool preservePracticeMatches);
    platform::Task<void> CompleteAllScripts();
    platform::Task<void> CompleteAllScriptsInSeries(std::vector<std::string> seriesIds);

    platform::Signal<int> OnBeforeUXScriptBegin, OnBeforeUXScriptEnded, OnAfterUXScriptEnded;

private:
    int Peek(const Moment& moment) const;
    bool CanStartUxScript(int scriptEtid, const Moment& moment) const;
    /// What the board or the home scene shows now; both may be looked at by everybody, and tell nobody.
    std::optional<Moment> FindMoment() const;
    /// Whether the player has gone where the lesson makes no sense.
    bool HasLeftLesson();
    void OnScriptEnded(UXScriptDriver::End how);
    std::vector<int> Unfinished(const std::function<bool(const game::UxScriptComponent&)>& isWanted) const;

    std::map<game::UxScriptContext, std::vector<int>> scriptsByContext;
    std::shared_ptr<UXScriptDriver> driver;
    /// Where the lesson began. One that begins at home may lead into a match, and ends back at home.
    struct Place {
        platform::Ref<ScreenView> screen;
        std::string match; // on the board
        bool isHome = false, hasLeftHome = false;
    } place;
    std::optional<Moment> lastMoment;
    platform::Promise<void> ended;
};

} // namespace client
