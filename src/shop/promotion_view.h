#pragma once
#include <memory>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "net/answers.h"

namespace gin::role {
class BuySpecialOfferRet;
class NotifySpecialOffer;
}  // namespace gin::role

namespace cr {

/// A pack that is worth more for a time. It closes when that is over, or when the pack is bought.
class promotion_view : public PopPage, public IMsg {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void ShowPrice(std::string_view price);
    void Buy(const gin::role::BuySpecialOfferRet& answer);

    struct Nodes {
        Ref<Node> mask, close, time, buy;
        std::array<Ref<Node>, 2> lights;
        Ref<Text> plainAmount, amount, price;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::shared_ptr<const gin::role::NotifySpecialOffer> specialOfferInfo;
    std::unique_ptr<Answers> mAnswers;
};

/// The server has opened or closed one. Each is shown once, when the lobby is in sight.
void ShowOffer();
/// What is left of its time, beside the ways back to it.
void ShowOfferSigns();

}  // namespace cr
