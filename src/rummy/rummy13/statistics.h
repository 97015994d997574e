#pragma once
#include <array>

#include "engine/image.h"
#include "engine/text.h"
#include "rummy/table/bus_model.h"

namespace cr {

/// A suit's row of the discards: a cell for each rank, in it a line for each copy.
class DropCardTableItem {
public:
    struct CardStaticInfo {
        int rank, num;
    };
    void Init(Node* row);
    void FreshInfo(std::vector<CardStaticInfo> cards, int columns);

private:
    static std::string GetDes(const CardStaticInfo& card);
    Ref<Text> mNoCard;
    std::vector<Ref<Text>> mCards;
    std::vector<Ref<Image>> mLines;
};

/// What has been discarded in this round, by suit, as the server counts it.
class DropCardStaticsTableModel : public BusModel {
public:
    DropCardStaticsTableModel() : BusModel({eMsg::eFreshAllDropCard}) {}

private:
    void OnInit(game_view& view) override;
    void OnMsg(eMsg id, const Extra& extra) override;
    std::array<DropCardTableItem, 4> mItems;  ///< from clubs to hearts
};

}  // namespace cr
