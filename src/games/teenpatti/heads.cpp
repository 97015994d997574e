/*
 * Draws the heads around the table from the shared TeenPattiData record and redraws them when bus
 * messages come in. Most messages carry little: the handlers read the role id in question from the
 * record and turn it into a seat through Find, so the record has to be written before the message
 * is told. eGameViewCreate builds the heads, and until seat 0 has one the other messages are
 * passed over. Seat 0 is the own player's, and money is shown there alone. mTimed keeps the head
 * whose clock was started last, so that it can be stopped before another one begins.
 */
#include "games/teenpatti/heads.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "core/animation_holder.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/number_show_ani.h"
#include "core/system_setting.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/platform.h"
#include "games/teenpatti/teenpatti_view.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

// Counted from the end of the .35 pop, so a mark is gone about 2.35 seconds after ShowMark.
constexpr float kMarkTime = 2;
constexpr size_t kLongestName = 60;

}  // namespace

// One seat's head with the marks of this game. The nodes are filled in from kHeadNodes, and the
// code allows for a mark or a coin text that was not found.
class TeenPattiHeadUi : public SeatHead {
public:
    explicit TeenPattiHeadUi(Node* root);
    // Needed when a player leaves, or the next one in this seat would inherit the marks. A mark
    // whose sequence still runs does no harm, as the sequence ends by hiding it too.
    void HideMarks() {
        for (auto& mark : {mWin, mDark, mDefeat, mYes, mNo, mThink}) ShowNode(mark, false);
    }
    /// For a while, and it pops up.
    void ShowMark(const Ref<Node>& mark) {
        if (!mark) return;
        mark->SetActive(true);
        // The growth has to start from nothing; eOutBack then overshoots full size a little and
        // settles at 1.
        mark->SetLocalScale(0);
        SingleAnimation::Get(mark.Get())
            ->ShowAni(Sequence()
                          .Append(ScaleTo(mark.Get(), Vec3(1), .35f).SetEase(eEase::eOutBack))
                          .Interval(kMarkTime)
                          .Call([mark] {
                              // The mark is captured by value, because the reference passed in may
                              // no longer exist when the interval is over.
                              if (mark) mark->SetActive(false);
                          }));
    }

    Ref<Node> mPlate, mCoinRoot, mCoin, mGem, mWatcher, mWin, mDark, mDefeat, mYes, mNo, mThink;
    Ref<Text> mCoinNum, mThought;
    Ref<NumberShowAni> mMoney;
};

// Ties paths in the prefab to members; a path with a slash leads to a child. The win mark sits
// under "state", and the thought's text is a child of mThink, so hiding mThink hides the text with
// it.
static const ViewNodes<TeenPattiHeadUi> kHeadNodes("teenpatti_head",
                                                   {{"plate", &TeenPattiHeadUi::mPlate},
                                                    {"coinRoot", &TeenPattiHeadUi::mCoinRoot},
                                                    {"coinRoot/coin", &TeenPattiHeadUi::mCoin},
                                                    {"coinRoot/gem", &TeenPattiHeadUi::mGem},
                                                    {"coinRoot/coinNum", &TeenPattiHeadUi::mCoinNum},
                                                    {"watcher", &TeenPattiHeadUi::mWatcher},
                                                    {"state", &TeenPattiHeadUi::mWin},
                                                    {"dark", &TeenPattiHeadUi::mDark},
                                                    {"TeenPatti_defeat", &TeenPattiHeadUi::mDefeat},
                                                    {"thanCardState/thanCardYes", &TeenPattiHeadUi::mYes},
                                                    {"thanCardState/thanCardNo", &TeenPattiHeadUi::mNo},
                                                    {"thanCardState/think", &TeenPattiHeadUi::mThink},
                                                    {"thanCardState/think/think_text", &TeenPattiHeadUi::mThought}});

TeenPattiHeadUi::TeenPattiHeadUi(Node* root) : SeatHead(root) {
    // Has to come first: the members used below are empty until the nodes are found.
    kHeadNodes.Find(root, *this);
    mWarnsBySeconds = true;
    // Without a coin text mMoney stays empty, and Fresh skips the money for such a head.
    if (!mCoinNum) return;
    mMoney = NumberShowAni::Get(mCoinNum->GetNode());
    mMoney->mPositiveCol_ = Color::Hex(0x9dff8a);  // they float over the face
    mMoney->mNegativeCol_ = Color::Hex(0xff9a86);
}

TeenPattiPlayerSystem::TeenPattiPlayerSystem() = default;
TeenPattiPlayerSystem::~TeenPattiPlayerSystem() = default;

std::span<const eMsg> TeenPattiPlayerSystem::Hears() const {
    // Static, because the returned span only points to the array and is read after this call has
    // ended.
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate,     eMsg::eFreshPlayer,     eMsg::eFreshTurn,
                                    eMsg::eTPSingleGameEnd,    eMsg::eFreshHeadResult, eMsg::eFreshHeadThanDecisions,
                                    eMsg::eFreshHeadThanThink, eMsg::ePlayerLevelGame, eMsg::eRefTrusteeshipState,
                                    eMsg::eTP2DiscardPack,     eMsg::eFreshUI};
    return kBus;
}

bool TeenPattiPlayerSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    // Stands before the check below, which would otherwise turn away the very message that builds
    // the heads.
    if (id == eMsg::eGameViewCreate) CreateHeadUi();
    if (!mHeads[0] || !mHeads[0]->mRoot) return false;
    const auto table = TeenPattiData::Get();
    switch (id) {
        case eMsg::eFreshPlayer:
        case eMsg::eTP2DiscardPack:
            Fresh();
            break;
        case eMsg::eFreshTurn:
            ShowTurn();
            ShowThought(false);
            break;
        case eMsg::eFreshUI:
            // eFreshUI is told for many parts of the table; the heads care only about a side show
            // that has just been asked for.
            if (Read<eMsg::eFreshUI>(extra) == eThanCardBrand) ShowAsked();
            break;
        case eMsg::eTPSingleGameEnd:
            if (mTimed) mTimed->DisableTime();
            ShowThought(false);
            break;
        case eMsg::eFreshHeadResult:
            ShowResult(Read<eMsg::eFreshHeadResult>(extra));
            break;
        case eMsg::eFreshHeadThanDecisions:
            if (mTimed) mTimed->DisableTime();
            ShowThought(false);
            // LastWin means yes here: the net system sends it when the asked player agrees, and
            // ThanCardDefeated when not.
            ShowDecision(Read<eMsg::eFreshHeadThanDecisions>(extra) == ResuitFreshType::LastWin);
            break;
        case eMsg::eFreshHeadThanThink:
            // With three still in, the one who is asked is shown thinking; with two, false is
            // passed and all thoughts are hidden.
            ShowThought(table->GetSurvivePlayers().size() > 2);
            break;
        case eMsg::ePlayerLevelGame:
            // The net system tells this before it removes the player from the record, so Find can
            // still lead to the seat.
            if (auto* head = Find(Read<eMsg::ePlayerLevelGame>(extra))) head->HideMarks();
            break;
        case eMsg::eRefTrusteeshipState:
            // The new state goes into the record first, since Fresh reads it from there.
            if (auto* change = Read<eMsg::eRefTrusteeshipState>(extra))
                if (auto* player = table->Find(change->roleid()))
                    player->mPlayer->mutable_info()->set_trusteeship(change->state());
            Fresh();
            break;
        default:
            break;
    }
    return false;
}

void TeenPattiPlayerSystem::CreateHeadUi() {
    const auto table = TeenPattiData::Get();
    for (int pos = 0; pos < TeenPattiData::kSeats; ++pos) {
        Node* place = table->mView->GetHeadPlace(pos);
        Node* head = place ? Engine::Get().GetAssets().Make("prefab/ui/teenpatti_head", place) : nullptr;
        if (!head) return;
        head->SetName(std::to_string(pos));
        head->SetLocalPosition(Vec3(0));
        auto& ui = mHeads[static_cast<size_t>(pos)] = std::make_unique<TeenPattiHeadUi>(head);
        table->mView->mHeads[static_cast<size_t>(pos)] = head;
        if (pos == 0) table->mView->mOwnMoney = ui->mCoinNum;
        // The seat is captured by value, as the loop variable is gone by the time this is asked.
        ui->mIsMyTurn = [pos] { return pos == 0; };
        ShowNode(ui->mCoin, !table->mIsGemTable);
        ShowNode(ui->mGem, table->mIsGemTable);
    }
    // Fresh reaches into the head of every seat, so it has to wait until the loop has built them
    // all.
    Fresh();
    Tell(eMsg::eHeadCreateDown);
}

// Goes from role id to player to seat to head. Gives null for an unknown role and for a player
// with a negative seat, so callers test the result.
TeenPattiHeadUi* TeenPattiPlayerSystem::Find(std::string_view roleId) const {
    const auto* player = TeenPattiData::Get()->Find(roleId);
    return player && player->mPos >= 0 ? mHeads[static_cast<size_t>(player->mPos)].get() : nullptr;
}

// Redraws all seats from the record, whatever has changed. An empty seat has no player, which
// hides its nodes and ends its turn in the loop early.
void TeenPattiPlayerSystem::Fresh() {
    const auto table = TeenPattiData::Get();
    for (int pos = 0; pos < TeenPattiData::kSeats; ++pos) {
        auto& head = *mHeads[static_cast<size_t>(pos)];
        const auto* player = table->FindAt(pos);
        const bool isSelf = pos == 0;
        const auto& begin = table->mGameBeginData;
        // The banker's bar is hidden by a scale of 0. Before the first round there is no begin
        // data and so no banker.
        if (head.mBar) head.mBar->SetLocalScale(player && begin && begin->banker_id() == player->RoleId() ? 1.f : 0.f);
        ShowNode(head.mPlate, player);
        ShowNode(head.mCoinRoot, player && isSelf);
        ShowNode(head.mWatcher, player && player->IsWatcher());
        ShowNode(head.mDark, player && player->mIsPack);
        head.SetPlayer(player ? &player->Info() : nullptr);
        // Set after SetPlayer, so that this is the text that remains for rivals.
        if (player && !isSelf && head.name)
            head.name->SetText(PlayerName(player->Info().headinfo().name(), kLongestName));
        if (!player) {
            ShowNode(head.mWin, false);
            continue;
        }
        head.SetRobotState(player->Info().trusteeship() && !isSelf);
        // The own player's trusteeship is shown by a node of the view, not on the head.
        if (isSelf) ShowNode(table->mView->mNodes.trusteeship_tr, player->Info().trusteeship());
        if (!isSelf || !head.mMoney) continue;
        const int64_t money = table->GetMoney(player->Info());
        // The insert succeeds only the first time a role id is met. With 12,500 at first and
        // 12,250 later, the first refresh calls InitFromNum(12,500), and the later one goes
        // straight to SetToNum(12,250). A rebuild initialises every time.
        if (mInits.insert(player->RoleId()).second || table->IsRebuild()) head.mMoney->InitFromNum(money);
        head.mMoney->SetToNum(money);
        // Once the pot is paid only the number is animated; the gain is written out by FreshWon.
        table->mIsPaid ? head.mMoney->ShowAniOnlyNumber() : head.mMoney->ShowAni();
    }
    FreshWon();
}

/// Who has won how much, and why it is less than lay there.
void TeenPattiPlayerSystem::FreshWon() {
    // U+200E, an invisible left-to-right mark. It keeps the plus sign and the amount in order
    // after a name in a right-to-left script.
    constexpr const char* kLeftToRight = "\u200e";
    const auto table = TeenPattiData::Get();
    const auto* winner = table->Find(table->mWinnerId);
    const auto& n = table->mView->mNodes;
    const bool isShown = table->mIsPaid && winner && table->mWon > 0;
    ShowNode(n.won_tr, isShown);
    if (!isShown || !n.won_txt) return;
    // Seat 0 is the own player, who is addressed as "you" instead of by name.
    const std::string name =
        winner->mPos ? PlayerName(winner->Info().headinfo().name(), kLongestName) : Localization::GetStr("GV_YOU");
    // The sum is shown whole and large; the name has the room that is left.
    const std::string sum = fmt::format("  {}+{}", kLeftToRight, Amount(table->mWon));
    const TextStyle& style = n.won_txt->GetStyle();
    // In a field 400 wide, a sum that takes 150 leaves 250 for the name, which is shortened to
    // fit.
    const float room = n.won_txt->GetNode()->GetSize().x - Text::Measure(sum, style).x;
    n.won_txt->SetText(Text::Shorten(name, style, room) + sum);
    // With 1,000 on the table, a gain of 950 shows the note about the share and a gain of 1,000
    // hides it.
    ShowNode(n.share_txt, table->mWon < table->mTableBets);
}

void TeenPattiPlayerSystem::ShowTurn() {
    const auto table = TeenPattiData::Get();
    auto* head = Find(table->TurnRoleId);
    // Leaves before the old clock is touched, so a turn of an unknown role changes nothing here.
    if (!head) return;
    if (mTimed) mTimed->DisableTime();
    mTimed = head;
    // How long a turn lasts comes with the round's begin message; without it no clock is started.
    if (table->mGameBeginData) head->ShowTurn(static_cast<float>(table->mGameBeginData->turn()));
    // A rebuild restores a state the player is coming back to, so the phone stays still.
    if (table->IsMyTurn() && !table->IsRebuild() && SystemSetting::Instance()->Vibration())
        Platform::Get().device->Vibrate(500);
}

void TeenPattiPlayerSystem::ShowResult(ResuitFreshType type) {
    const auto table = TeenPattiData::Get();
    auto* head = Find(table->ResuitFreshId);
    if (!head) return;
    // The win mark has no timer: it stays until the player leaves or Fresh finds the seat empty.
    if (type == ResuitFreshType::LastWin) return ShowNode(head->mWin, true);
    ShowNode(head->mDark, true);
    // The dark state is lasting and is restored on a rebuild; the defeat mark is a passing event
    // and is not.
    if (!table->IsRebuild()) head->ShowMark(head->mDefeat);
}

// --- Side show: the one who is asked thinks, and answers

/// Who has asked has nothing more to do. How long the other may think, only the server knows.
void TeenPattiPlayerSystem::ShowAsked() {
    const auto table = TeenPattiData::Get();
    if (mTimed) mTimed->DisableTime();
    // May become null when the asked role has no seat, hence the test below and wherever mTimed is
    // used.
    mTimed = Find(table->ThinkFreshId);
    if (mTimed && table->GetSurvivePlayers().size() > 2) mTimed->Call("PATTI_ASKED");
}

void TeenPattiPlayerSystem::ShowThought(bool on) {
    // Clears every seat first, so at most one player is seen thinking, and passing false needs
    // nothing more.
    for (auto& head : mHeads) ShowNode(head->mThink, false);
    const auto table = TeenPattiData::Get();
    const bool isOther = !RoleInfo::Instance()->isSelfId(table->ThinkFreshId);  // the own player is asked below
    auto* head = on && isOther ? Find(table->ThinkFreshId) : nullptr;
    auto* text = head ? head->mThought.Get() : nullptr;
    if (!text) return;
    head->mThink->SetActive(true);
    // The dots run 0, 1, 2, 3 and then 0 again, one step each half second. The counter lives in
    // the lambda, which is why it is mutable.
    auto tick = [text, words = Localization::GetStr("TIPS_3_PATTI_2"), dots = 0]() mutable {
        text->SetText(words + std::string(static_cast<size_t>(dots), '.'));
        dots = (dots + 1) % 4;
    };
    // Shows the words at once instead of after the first half second. The copy handed to the
    // sequence already has dots at 1, so it goes on with a single dot.
    tick();
    SingleAnimation::Get(text->GetNode())->ShowAni(Sequence().Interval(.5f).Call(tick).SetLoops(-1));
}

void TeenPattiPlayerSystem::ShowDecision(bool isYes) {
    const auto table = TeenPattiData::Get();
    auto* head = table->IsRebuild() ? nullptr : Find(table->DecisionsFreshId);
    if (!head) return;
    // The opposite mark may still be up from an earlier answer, and both would show at once.
    ShowNode(isYes ? head->mNo : head->mYes, false);
    head->ShowMark(isYes ? head->mYes : head->mNo);
}

}  // namespace cr
