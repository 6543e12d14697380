#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

struct HomeEntry;

/// The player's matches: those that wait for him, then what features offer to play, then those that are over.
class MatchLobbyView : public platform::Component {
public:
    void Init(std::function<void(const std::string& matchId)> openMatch);
    int ActiveMatchCount() const { return activeMatches; }
    /// Scrolls back to the top.
    void ReloadMatches();

    static void Describe(platform::Description& d);

private:
    platform::Ref<ScrollingListMultiView> MatchListView;
    std::function<void(const std::string& matchId)> openMatch;
    std::vector<const HomeEntry*> entries; // the rows of features that are shown
    int activeMatches = 0;
};

class MatchListHeader : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    platform::Ref<platform::Text> HeaderText;
};

/// Stands where matches will be.
class MatchListEmpty : public ListCellItem {
public:
    static void Describe(platform::Description& d) { ListCellItem::Describe(d); }
};

/// What a feature puts among the matches.
class MatchListEntry : public ListCellItem {
public:
    static void Describe(platform::Description& d) { ListCellItem::Describe(d); }

private:
    void OnNewDataReceived() override;
    std::string shownLayout;
};

/// One match: against whom, how it stands, and a button that goes on with it.
class MatchListItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnClicked();

    platform::Ref<platform::Image> ProfilePic;
    platform::Ref<platform::Text> NameText, ScoreText;
    platform::Ref<platform::Node> ContinueButton;
};

} // namespace client
