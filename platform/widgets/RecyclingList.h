#pragma once

#include "platform/widgets/ScrollView.h"

namespace platform {

class RecyclingList;

/// A row of a RecyclingList: what the list's templates are.
class ListCell : public Component {
public:
    static void Describe(Description& d);

    /// Cells with the same text stand in for each other. Copies of a template carry it.
    std::string cellIdentifier;
    int dataIndex = -1, cellIndex = -1;

    /// What it shows has changed.
    virtual void RefreshCellView() {}
    /// It went out of sight, and will come back with something else.
    virtual void OnRecycled() {}
};

/// What a RecyclingList shows. It asks for sizes once per reload and for cells as they come into sight.
class ListDataSource {
public:
    virtual ~ListDataSource() = default;
    virtual int GetNumberOfCells(RecyclingList& list) = 0;
    /// Along the list.
    virtual float GetCellViewSize(RecyclingList& list, int dataIndex) = 0;
    /// Usually `list.GetCellView(template)`, filled in.
    virtual ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) = 0;
};

/// Where a point of a cell comes to lie in the window; both offsets are shares, from the beginning.
struct ListJump {
    float scrollerOffset = 0, cellOffset = 0;
    bool useSpacing = true; ///< the space after the cell counts as a part of it
    Timing timing;
};

/// A list of any length that holds cells only for what is in sight. Positions are units from its beginning.
class RecyclingList : public Component {
public:
    static void Describe(Description& d);

    bool horizontal = false;
    float spacing = 0;
    float paddingBefore = 0, paddingAfter = 0;
    bool looping = false;  ///< these count from the next reload on
    bool snapping = false; ///< comes to rest with a cell in the middle
    float snapSpeedThreshold = 300;
    Seconds snapTime{.3};

    /// The source belongs to the caller, and is forgotten when its owner is destroyed.
    template <class Source> void SetDataSource(Source& to) { SetDataSource(&to, to); }
    void SetDataSource(ListDataSource* to, const Object& owner);

    /// Asks for everything anew. 0 shows the beginning, 1 the end.
    void ReloadData(float scrollPositionFactor = 0);
    /// A free cell made from this template, or a new copy.
    ListCell& GetCellView(const ListCell& cellTemplate);
    /// None when it is out of sight.
    ListCell* GetCellViewAtDataIndex(int dataIndex) const;
    std::vector<ListCell*> VisibleCells() const;
    void RefreshVisibleCells();

    int NumberOfCells() const { return int(starts.size()) - 1; }
    /// `co_await` it to go on when the list is there, or stopped: a finger that drags the list ends the jump.
    Tween JumpToDataIndex(int dataIndex, ListJump jump = {});
    /// Where such a jump ends.
    float ScrollPositionOf(int dataIndex, const ListJump& jump);
    /// With the cell in the middle, or the given one, moved to the middle.
    void Snap();
    void SnapTo(int dataIndex);
    /// -1 in an empty list.
    int MiddleDataIndex();

    /// Outside its ends while a finger pulls it there.
    float ScrollPosition();
    /// Never outside its ends: where a list was before need not exist any more.
    void SetScrollPosition(float position);
    /// How far it can scroll.
    float ScrollSize();
    float ViewportSize();
    float GetScrollPositionForDataIndex(int dataIndex) const;
    float Speed();

    ScrollView& Scroll();
    Signal<> scrolled;

private:
    struct Shown {
        long place; // counts on from round to round of a looping list
        Ref<ListCell> cell;
    };
    void OnCreated() override;
    void OnLateFrame() override;
    void OnResized() override;

    void PutAt(float position);
    void Moved();
    void ShowWhatIsInSight();
    void Show(long place);
    void Recycle(const Shown& shown);
    long PlaceAt(float position) const;
    float StartOf(long place) const;
    int IndexOf(long place) const;

    Ref<ScrollView> scroll;
    Ref<const Object> sourceOwner;
    ListDataSource* source = nullptr;
    std::vector<double> starts{0}; // of each cell, and of the one after the last
    float total = 0;
    float shownAt = 0;
    std::vector<Shown> shown; // in order
    std::unordered_map<std::string, std::vector<Ref<ListCell>>> free;
    long showCalls = 0;
    int wanted = -1; // whose cell the source is being asked for
    Tween jumping;
    std::function<void()> settle; // puts it where it was asked to be, once more
    float settledAt = 0;
};

} // namespace platform
