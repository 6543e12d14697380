#pragma once

#include "match/lobby/MatchList.h"
#include "match/lobby/MatchListItem.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

struct HomeEntry;
enum class MatchListRow;

/// The player's matches: those that wait for him, then what features offer to play, those that wait for somebody else,
/// and those that are over. The list follows every change and stays where the player has scrolled to while he is there.
class MatchLobbyView : public platform::Component {
public:
    void Init(OpenMatch openMatch);
    int ActiveMatchCount() const { return activeMatches; }
    void ReloadMatches();

    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    /// Asks the service for what is new there.
    platform::Task<void> BeginReload(bool clearMissingMatches);
    /// With the next frame, once for all that has changed.
    platform::Task<void> ReloadSoon();
    platform::Task<void> LoadProfiles(std::vector<std::int64_t> opponents);
    static void AddEntry(ListItems& rows, MatchListRow place);
    /// What of these is wanted shares one low line.
    static void AddLine(ListItems& rows, std::initializer_list<MatchListRow> places);
    void AddRows(ListItems& rows, const std::vector<Match>& matches, std::string headerKey, bool canBeCleared = false);
    ListItems ListOffers(int myTurns) const;
    static void NoteListed(const ListItems& rows);
    platform::Errand<void> BeginClearMatches();
    void CountOnce(const MatchList& list, const ListItems& offers);

    platform::Ref<ScrollingListMultiView> MatchListView;
    OpenMatch openMatch;
    std::shared_ptr<std::string> menuOf = std::make_shared<std::string>();
    std::vector<const HomeEntry*> entries; // the rows of features that are shown
    platform::Seconds lastRefreshTime{0};
    bool isReloading = false, isOutdated = false, hasCounted = false;
    bool isPulled = false; // down, and refreshed for that
    bool wasHeld = false;
    int activeMatches = 0;
};

class MatchListHeader : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnTrashClicked();
    platform::Ref<platform::Text> HeaderText;
    platform::Ref<platform::Node> trashButton;
};

/// Stands where matches will be.
class MatchListEmpty : public ListCellItem {};
/// The same for who has nothing else to play yet: it fills the page.
class MatchListWelcome : public ListCellItem {};

/// What a feature puts among the matches.
class MatchListEntry : public ListCellItem {
public:
    static void Describe(platform::Description& d) { ListCellItem::Describe(d); }

private:
    void OnNewDataReceived() override;
    std::vector<std::string> shownLayouts;
};
/// A match on a low line, where several stand side by side.
class MatchListLine : public MatchListEntry {};

} // namespace client
