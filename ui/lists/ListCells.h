#pragma once

#include "platform/scene/Description.h"
#include "platform/widgets/RecyclingList.h"

namespace client {

class ListViewBase;

/// What one cell of a list shows. Each list derives its own.
struct ListCellData {
    virtual ~ListCellData() = default;
    /// Whom or what it is about, for lists that are filled anew while he looks at them. Empty: each is another.
    virtual std::string Subject() const { return ""; }
    int CellIndex = 0; // its place in the list, written by Populate
};
using ListItems = std::vector<std::shared_ptr<ListCellData>>;

/// A cell of a ScrollingListView or ScrollingListMultiView.
class ListCellItem : public platform::ListCell {
public:
    static void Describe(platform::Description& d) {
        ListCell::Describe(d);
        d.Optional<&ListCellItem::CellHeight>();
    }

    /// The size along the list; 0 for the template's own.
    float CellHeight = 0;

    /// Shows the item, unless it shows that very one already.
    void SetData(std::shared_ptr<ListCellData> item, ListViewBase& list);
    /// Shows the item once more, because something in it has changed.
    virtual void Refresh() {}

protected:
    virtual void OnNewDataReceived() {}
    template <class T> T& DataAs() const { return dynamic_cast<T&>(*data); }
    /// The list that the cell is in.
    ListViewBase& ContainingView() const { return *containingView; }

private:
    friend ListViewBase;
    void RefreshCellView() override { Refresh(); }

    bool isOutdated = false; // refreshed out of sight
    std::shared_ptr<ListCellData> data;
    platform::Ref<ListViewBase> containingView;
};

} // namespace client
