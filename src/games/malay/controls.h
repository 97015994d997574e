#pragma once
#include "games/malay/malay_data.h"

namespace cr {

/// What the player touches besides the cards, and the words that say what can be done now.
class MalayRyBtnListenerSystem : public SystemBase {
public:
    explicit MalayRyBtnListenerSystem(MalayRyData& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void Bind();
    void Fresh();
    std::string GetAdvice() const;

    void OnClickHint();
    void OnClickSort();
    void OnClickMeld(int index);
    void OnClickLeave();
    void OpenChoice(const std::vector<MalayRyTableItem>& melds);
    void CloseChoice();

    MalayRyData& mData;
    bool mIsDealt = false;
    std::vector<Ref<Node>> mChoiceCards;
};

}  // namespace cr
