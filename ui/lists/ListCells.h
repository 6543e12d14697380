#pragma once

#include "platform/scene/Description.h"
#include "platform/widgets/RecyclingList.h"

namespace client {

class ListViewBase;

/// The data of a list cell. Each list derives its own class from this one.
struct ListCellData {
    virtual ~ListCellData() = default;
    /// Returns the item's id. When a list gets new data, items with the same id count as the same item. An empty id
    /// matches no other item.
    virtual std::string Subject() const { return ""; }
    int CellIndex = 0; // index in the list, set by Populate
};
using ListItems = std::vector<std::shared_ptr<ListCellData>>;

/// A cell of a ScrollingListView or ScrollingListMultiView.
class ListCellItem : public platform::ListCell {
public:
    static void Describe(platform::Description& d) {
        ListCell::Describe(d);
        d.Optional<&ListCellItem::CellHeight>();
    }

    /// The size of the cell along the list's scroll direction. If it is 0, the cell is as large as its template.
    float CellHeight = 0;

    void SetData(std::shared_ptr<ListCellData> item, ListViewBase& list);
    /// Updates the cell after its item's data has changed.
    virtual void Refresh() {}

protected:
    virtual void OnNewDataReceived() {}
    template <class T> T& DataAs() const { return dynamic_cast<T&>(*data); }
    ListViewBase& ContainingView() const { return *containingView; }

private:
    friend ListViewBase;
    void RefreshCellView() override { Refresh(); }

    bool isOutdated = false; // the list was refreshed while this cell was hidden
    std::shared_ptr<ListCellData> data;
    platform::Ref<ListViewBase> containingView;
};

} // namespace client
