/*
 * Fills one player's row in a round's result. SetPlayerData is the way in: FreshInfo writes the
 * player, the points and the money, then GroupMoveCor lays out the hand in the groups that
 * GetShownGroups picks, and SetGroupOuterColor puts an outline around each laid group. A single
 * running delay passes through cards and outlines, so they appear from left to right. Fill a row
 * only once, since cards and outlines are added to the strip and nothing here removes earlier
 * ones.
 */
#include "rummy/rummy13/results/player_item.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/localization.h"
#include "engine/image.h"
#include "lobby/lobby_types.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "table/card_widget.h"

namespace cr {

using enum PlayMethodType;

const ViewNodes<PlayerItem::Nodes> PlayerItem::kNodes("jiesuan_view", "Item_tr",
                                                      {{"", &Nodes::ground},
                                                       {"red_img", &Nodes::red},
                                                       {"green_img", &Nodes::green},
                                                       {"head/mask/head_img", &Nodes::face},
                                                       {"head/res_img", &Nodes::sign},
                                                       {"head/name_txt", &Nodes::name},
                                                       {"head/getCoinNum_txt", &Nodes::purse},
                                                       {"head/own_img", &Nodes::own},
                                                       {"info/pointTitle_txt", &Nodes::title},
                                                       {"info/pointback_img", &Nodes::box},
                                                       {"info/pointNum_txt", &Nodes::points},
                                                       {"info/coinNum_txt", &Nodes::sum},
                                                       {"info/purse_img", &Nodes::sumGround},
                                                       {"info/all_pointNum_txt", &Nodes::total},
                                                       {"info/house_txt", &Nodes::note},
                                                       {"innerScroll_tr/Viewport/Content_tr", &Nodes::strip},
                                                       {"innerScroll_tr/Viewport/Content_tr/outer_img",
                                                        &Nodes::outline}});
const ViewPaths PlayerItem::kInPrix("prefab/ui/jiesuan_prix_view", kNodes.GetPaths("Item_tr"));

void PlayerItem::SetPlayerData(const gin::game::PlayerSettle& settle, bool needAni, int joker, int gameType) {
    FreshInfo(settle, gameType);
    const bool hasLeft = settle.actionstate() == static_cast<int>(ePlayerActionState::eLeaveTable);
    const GinVodiGroups hand(ReadGroups(settle.groups()), joker, hasLeft);
    // With animation the cards start .07 seconds apart. The last of 13 starts after .84 seconds
    // and, with a flight of .4, lands after 1.24. An interval of 0 puts all cards in place at
    // once.
    GroupMoveCor(hand, needAni ? .07f : 0);
    const bool hasDropped = settle.actionstate() == static_cast<int>(ePlayerActionState::eDroped);
    // The note explains a loser's points, so it is skipped for the winner and for those who left
    // or dropped.
    if (settle.winstate() == 0 || hasLeft || hasDropped || hand.CanCalcInvalidNum()) return;
    // Why the melds count, too.
    ShowText(mNodes.note, Localization::GetStr(hand.HasPure() ? "JS_ONE_RUN" : "JS_NO_PURE"));
    mNodes.note->GetNode()->SetActive(true);
}

// Sets no words, only makes the note visible. Call it after SetPlayerData, and for a winner, whose
// note has not been overwritten.
void PlayerItem::ShowHouseShare() {
    mNodes.note->GetNode()->SetActive(true);
}

void PlayerItem::FreshInfo(const gin::game::PlayerSettle& settle, int gameType) {
    auto& n = mNodes;
    const bool isWinner = settle.winstate() == 0, isSelf = RoleInfo::Instance()->isSelfId(settle.id());
    const bool isPool = gameType == static_cast<int>(Play_Pool), isPrix = gameType == static_cast<int>(Play_13PRIX);
    const auto& head = settle.headinfo();
    ShowText(n.name, head.name());
    ShowText(n.purse, Amount(settle.totalmoney()));
    AvatorSetUtil::Instance()->SetImage(n.face.Get(), head.icon(), head.avator(), false);
    ShowNode(n.own, isSelf);
    const bool hasDropped = settle.actionstate() == static_cast<int>(ePlayerActionState::eDroped);
    // A drop is tested first and so takes precedence over the win or loss.
    const char* sign = hasDropped ? "drop" : isWinner ? "winner" : "lost";
    n.sign->SetSprite(std::string("ui_atlas/cards/sign_") + sign);
    n.sign->SetNativeSize();
    // Winning goes before being oneself: the own row is green after a win and red otherwise.
    n.ground->SetSprite(isWinner ? "ui_atlas/jiesuan/js_green"
                        : isSelf ? "ui_atlas/jiesuan/js_red"
                                 : "ui_atlas/jiesuan/js_grey");

    const char* title = isPool   ? "JS_UI_06"
                        : isPrix ? (isWinner ? "JS_UI_18" : "JS_UI_19")
                                 : (isWinner ? "JS_UI_04" : "JS_UI_05");
    ShowText(n.title, Localization::GetStr(title));
    ShowText(n.points, std::to_string(settle.misc()));
    // Gold has opposite senses. At a pool table 40 is bad, as points there count against the
    // player; elsewhere 40 is won and -40 is lost.
    const bool isBad = isPool ? settle.gold() > 0 : settle.gold() < 0;
    // The red and green images of the row serve as sources here: the box borrows the sprite of one
    // of them.
    n.box->SetSprite((isBad ? n.red : n.green)->GetSprite());
    ShowNode(n.sumGround, !isPool);
    n.sum->GetNode()->SetActive(!isPool);
    n.total->GetNode()->SetActive(isPool);
    // The total comes from PoolPointData and not from the settle, so it must be read before the
    // pool's final page resets that data.
    ShowText(n.total, Amount(PoolPointData::Get()->GetPoint(settle.id())));
    // Zero gets no plus sign but is still coloured green.
    ShowText(n.sum, (settle.gold() > 0 ? "+" : "") + Amount(settle.gold()));
    n.sum->SetColor(settle.gold() < 0 ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1});
}

// Groups of four, three, two and one cards become the four, the three and one last group with the
// three strays. The order of the hand is kept within both parts.
std::vector<GinVodiGroup> PlayerItem::GetShownGroups(const GinVodiGroups& hand) {
    std::vector<GinVodiGroup> shown;
    CardList strays;
    for (auto& group : hand.GetSortGroups()) {
        if (group.VodiNum() > 2)
            shown.push_back(group);
        else
            strays.insert(strays.end(), group.mPokes.begin(), group.mPokes.end());
    }
    // Added even if there are no strays, so callers must expect an empty last group.
    shown.emplace_back(std::move(strays), 0);
    return shown;
}

void PlayerItem::GroupMoveCor(const GinVodiGroups& hand, float interval) {
    Node* strip = mNodes.strip.Get();
    if (!strip) return;
    const auto groups = GetShownGroups(hand);
    auto widthOf = [this](const GinVodiGroup& group) {
        // Cards overlap, each showing 32 of its 54 until the next begins. A group of four takes 15
        // + 54 + 3 * 32 = 165.
        return mSize.mGroupInter + mSize.mCardWidth + mSize.mCardInter * static_cast<float>(group.VodiNum() - 1);
    };
    float width = 2 * mSize.mMarginOffset;
    for (auto& group : groups) width += widthOf(group);
    strip->SetSize({width, strip->GetSize().y});
    strip->SetAnchoredPosition({0, 0});
    // Many small groups need more room than the strip has.
    const float room = strip->GetParent()->GetRect().w;
    // Only ever shrinks: a width of 600 in a room of 480 gives a scale of .8. A strip that fits at
    // its present scale keeps it.
    if (room > 0 && width * strip->GetLocalScale().x > room) strip->SetLocalScale(room / width);

    float left = mSize.mMarginOffset, wait = 0;
    for (auto& group : groups) {
        if (group.mPokes.empty()) continue;
        // The middle of the first card, with half the group gap before it. The first group starts
        // at 10, so its first card is centred at 44.5.
        float x = left + (mSize.mCardWidth + mSize.mGroupInter) / 2;
        for (const GinVodiData& data : group.mPokes) {
            auto* card = GinVodiMono::CreateCard(data);
            if (!card) return;
            Node* n = card->GetNode();
            n->SetParent(strip, false);
            // Anchored to the top left corner, so x grows to the right and the middle of the strip
            // lies at minus half its height.
            n->SetAnchors({0, 1}, {0, 1});
            card->SetScaleRotateOri();
            // Set after SetScaleRotateOri, so that this scale is the one that stays.
            n->SetLocalScale(mSize.mCardWidth / n->GetSize().x);
            const Vec2 to(x, -strip->GetSize().y / 2);
            // A flying card starts 200 below its place and rises to it.
            n->SetAnchoredPosition(interval > 0 ? to - Vec2(0, 200) : to);
            if (interval > 0)
                SingleAnimation::Get(n)->ShowAni(
                    MoveAnchoredTo(n, to, mSize.mSeconds).SetEase(eEase::eLinear).SetDelay(wait));
            wait += interval;
            x += mSize.mCardInter;
        }
        // The delay now covers the whole group. After three cards it is .21, so the outline begins
        // to fade in at .61, just after the third card has landed at .54.
        SetGroupOuterColor(group, left, widthOf(group) - 5, wait);
        left += widthOf(group);
    }
}

void PlayerItem::SetGroupOuterColor(const GinVodiGroup& group, float left, float width, float wait) {
    Node* pattern = mNodes.outline.Get();
    if (!pattern) return;
    Node* outline = pattern->Clone(pattern->GetParent());
    // The group's cards are already in the strip, so the outline has to be moved in front of them
    // in the order of children.
    outline->SetAsFirst();
    outline->SetActive(true);
    outline->SetSize({width, mSize.mCardHeight + 10});
    // The caller took 5 off the group's width. Half of that is added here, which centres the
    // outline on its group.
    outline->SetAnchoredPosition({left + 2.5f + width / 2, -outline->GetParent()->GetSize().y / 2});
    const GroupColor& c = group.GetCircleColor();
    auto* image = outline->Get<Image>();
    if (!image) return;
    // Without a delay the outline has its full colour at once. Otherwise it starts transparent and
    // the fade brings it to the group's own alpha.
    image->SetColor({c[0], c[1], c[2], wait > 0 ? 0 : c[3]});
    if (wait > 0) SingleAnimation::Get(outline)->ShowAni(FadeTo(image, c[3], .3f).SetDelay(wait + mSize.mSeconds));
}

}  // namespace cr
