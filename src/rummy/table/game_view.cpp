/*
 * Runs the screen of a card table: it binds the view's nodes, has a creator supply the game's own
 * parts, and turns bus messages into calls on those parts. OnCreate fills the node structs and
 * then CreateFunctionModels sets up the parts, so the other methods rely on both having run. When
 * the camera has arrived, SplitView moves the table half out of the view into world space, and
 * Refit keeps it fitting after a resize. Turn and card data are read from IGameData and passed on
 * to heads, table, pile and hand. The hand itself is kept in CardOperatorManager, outside the
 * view, and so has to be let go explicitly when the view hides or closes.
 */
#include "rummy/table/game_view.h"

#include "boot/asset_manager.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "core/android_back.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/custom_layout.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/system_setting.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/platform.h"
#include "engine/when_resized.h"
#include "lobby/chat_red_point.h"
#include "lobby/entry_base.h"
#include "lobby/game_choice.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "net/net_state.h"
#include "rummy/table/chips.h"
#include "rummy/table/group_bars.h"
#include "rummy/table/hand.h"
#include "rummy/table/knock.h"
#include "rummy/table/pile.h"
#include "rummy/table/rummy_game.h"
#include "rummy/table/table_buttons.h"
#include "rummy/table/table_places.h"
#include "rummy/table/throw_card.h"
#include "rummy/table/turn_advice.h"
#include "table/flight.h"
#include "table/table_view.h"
#include "table/tutorial.h"
#include "table/waiting_words.h"

namespace cr {
namespace {

// OnCreate registers exactly this list and OnRelease unregisters it, so the two stay paired. A new
// case in HandleMsg for a bus message needs its id here too. eAndroidBack is absent because the
// view signs up for it separately, through AndroidBackInvoke.
constexpr eMsg mLisenMs_[] = {
    eMsg::eGameChatInput,   eMsg::eDiscardAni,    eMsg::eEnterGameStageEnd, eMsg::eRefreshLobbyMailFunctionRedPoint,
    eMsg::ePlayerLevelGame, eMsg::eClearGameChat, eMsg::eShowGameChatPop,   eMsg::eFreshCards,
    eMsg::eFreshTurn,       eMsg::eRivalDisCard,  eMsg::eRivalPickCard,     eMsg::eDiscardCard,
    eMsg::ePickCard,        eMsg::eForceDiscard,  eMsg::eNotifyGameBegin};

constexpr const char* kCards = "Assets/client_res/ui_atlas/cards/";

using Nodes = game_view::Nodes;
using OwnNodes = game_view::OwnNodes;
// Each path is relative to the view's root and must match the layout. They are looked up once, in
// OnCreate, while secondView_tr still hangs below that root; after SplitView the same paths would
// no longer lead there, but the stored references stay good.
const ViewNodes<Nodes> kNodes("game_view",
                              {
                                  {"secondView_tr", &Nodes::secondView_tr},
                                  {"secondView_tr/headCanvas/Head3_tr", &Nodes::Head3_tr},
                                  {"secondView_tr/circleBlure_tr", &Nodes::circleBlure_tr},
                                  {"secondView_tr/Pointer_tr", &Nodes::Pointer_tr},
                                  {"secondView_tr/pileParent/pileCard_tr", &Nodes::pileCard_tr},
                                  {"secondView_tr/Table_tr", &Nodes::Table_tr},
                                  {"secondView_tr/Table_tr/ThrowCardParent_tr", &Nodes::ThrowCardParent_tr},
                                  {"secondView_tr/MaskImge_tr", &Nodes::MaskImge_tr},
                                  {"secondView_tr/GinLock_tr", &Nodes::GinLock_tr},
                                  {"secondView_tr/GinLock_tr/declareTime_txt", &Nodes::declareTime_txt},
                                  {"secondView_tr/InitCardPos_tr", &Nodes::InitCardPos_tr},
                                  {"secondView_tr/CardPos_tr", &Nodes::CardPos_tr},
                                  {"secondView_tr/warnPick_tr", &Nodes::warnPick_tr},
                                  {"secondView_tr/Clock_tr", &Nodes::Clock_tr},
                                  {"secondView_tr/backCardParent_tr", &Nodes::backCardParent_tr},
                                  {"firstView_tr", &Nodes::firstView_tr},
                                  {"firstView_tr/throwBack_img", &Nodes::throwBack_img},
                                  {"firstView_tr/turn_tr", &Nodes::turn_tr},
                                  {"firstView_tr/NotifyBegin_txt", &Nodes::NotifyBegin_txt},
                                  {"firstView_tr/popParent_tr", &Nodes::popParent_tr},
                                  {"firstView_tr/HeadParent_tr", &Nodes::HeadParent_tr},
                                  {"firstView_tr/HeadParent_tr/Head0_tr", &Nodes::Head0_tr},
                                  {"firstView_tr/HeadParent_tr/Sort_tr", &Nodes::Sort_tr},
                                  {"firstView_tr/HeadParent_tr/Start_tr", &Nodes::Start_tr},
                                  {"firstView_tr/HeadParent_tr/Invite_tr", &Nodes::Invite_tr},
                                  {"firstView_tr/HeadParent_tr/Group_tr", &Nodes::Group_tr},
                                  {"firstView_tr/ChipNum_tr", &Nodes::ChipNum_tr},
                                  {"firstView_tr/OutBtns_tr", &Nodes::OutBtns_tr},
                                  {"firstView_tr/OutBtns_tr/selfDeclare_tr", &Nodes::selfDeclare_tr},
                                  {"firstView_tr/OutBtns_tr/rightTopBtn_tr/RecordBtn_tr", &Nodes::RecordBtn_tr},
                                  {"firstView_tr/OutBtns_tr/Drop_tr", &Nodes::Drop_tr},
                                  {"firstView_tr/OutBtns_tr/Helper_tr/helpBtn_tr", &Nodes::helpBtn_tr},
                                  {"firstView_tr/OutBtns_tr/chatBtn_tr", &Nodes::chatBtn_tr},
                                  {"firstView_tr/OutBtns_tr/emojiBtn_tr", &Nodes::emojiBtn_tr},
                                  {"firstView_tr/OutBtns_tr/GinHelpBtn_tr", &Nodes::GinHelpBtn_tr},
                                  {"firstView_tr/TopEv_tr", &Nodes::TopEv_tr},
                                  {"firstView_tr/Down_tr", &Nodes::Down_tr},
                                  {"firstView_tr/Down_tr/switch/switchAssist_tr", &Nodes::switchAssist_tr},
                                  {"firstView_tr/Down_tr/BtnSwitchTable_tr", &Nodes::BtnSwitchTable_tr},
                                  {"firstView_tr/TableInfoRoot_tr/TableInfo_tr", &Nodes::TableInfo_tr},
                              });
// Looked up from the same root and at the same moment as kNodes. The methods below test these
// nodes before using them, so a layout that lacks one loses that feature and nothing else.
const ViewNodes<OwnNodes> kOwnNodes(
    "game_view", {
                     {"secondView_tr/headCanvas/Head1_tr", &OwnNodes::Head1_tr},
                     {"secondView_tr/headCanvas/Head2_tr", &OwnNodes::Head2_tr},
                     {"secondView_tr/headCanvas/Head4_tr", &OwnNodes::Head4_tr},
                     {"secondView_tr/headCanvas/Head5_tr", &OwnNodes::Head5_tr},
                     {"secondView_tr/area_declare_tr", &OwnNodes::area_declare_tr},
                     {"secondView_tr/Joker_tr", &OwnNodes::Joker_tr},
                     {"secondView_tr/TableBtnRoot_tr", &OwnNodes::TableBtnRoot_tr},
                     {"secondView_tr/pileParent/pileCard_tr/RemainCard_txt", &OwnNodes::RemainCard_txt},
                     {"secondView_tr/GroupPos_tr", &OwnNodes::GroupPos_tr},
                     {"firstView_tr/HeadParent_tr/points", &OwnNodes::points},
                     {"firstView_tr/HeadParent_tr/points/Point_txt", &OwnNodes::Point_txt},
                     {"firstView_tr/HeadParent_tr/Coin_txt", &OwnNodes::Coin_txt},
                     {"firstView_tr/HeadParent_tr/pickCardPos_tr", &OwnNodes::pickCardPos_tr},
                     {"firstView_tr/OutBtns_tr/chatBtn_tr/chatPop_tr", &OwnNodes::chatPop_tr},
                     {"firstView_tr/OutBtns_tr/chatBtn_tr/chatPop_tr/chatPop_txt", &OwnNodes::chatPop_txt},
                     {"firstView_tr/TableInfoRoot_tr", &OwnNodes::TableInfoRoot_tr},
                     {"firstView_tr/WaitRival_txt", &OwnNodes::WaitRival_txt},
                 });

// Scaling to 0 hides a node without touching its active flag, which other code here reads as a
// sign of its own, as FreshTurn does with the stock. A null node is passed over.
void SetScale(const Ref<Node>& n, float scale) {
    if (n) n->SetLocalScale(scale);
}

/// How well the server answers, as a part like the others.
struct NetState : IGameViewFunctionModel {
    void Init(game_view& view) override { NetStateModel::Init(view.GetNode()); }
    void Close() override {}
};

}  // namespace

// --- A life

void game_view::OnCreate() {
    mIns = this;
    kNodes.Find(GetNode(), mNodes);
    kOwnNodes.Find(GetNode(), mOwn);
    auto& n = mNodes;
    // Buttons are keyed by their node, so getButton needs the very same pointer. A node the layout
    // lacks gets no entry, and getButton then answers null for it.
    for (Node* button : {n.GinLock_tr.Get(), n.Sort_tr.Get(), n.Group_tr.Get(), n.GinHelpBtn_tr.Get(), n.Start_tr.Get(),
                         n.Invite_tr.Get(), n.BtnSwitchTable_tr.Get(), n.selfDeclare_tr.Get(), n.helpBtn_tr.Get(),
                         n.RecordBtn_tr.Get()})
        if (button) mBtns_[button] = ButtonWarp::Get(button, kClick);
    GlobalData::Instance()->SetData(std::make_shared<Chip3dInfo>());
    if (mOwn.Point_txt) {
        mPointTxt_ = NumberShowAni::Get(mOwn.Point_txt->GetNode());
        mPointTxt_->InitFromNum(0);
    }
    if (mOwn.Coin_txt) {
        mCoinTxt_ = NumberShowAni::Get(mOwn.Coin_txt->GetNode());
        GameViewUtil::SetMoneyLook(*mCoinTxt_, 182);  // past the head, what it is signed with, and the points
    }
    UIBase::OnCreate();
    FreshChatRedPoint();
    CreateFunctionModels();

    // The view starts to listen only after CreateFunctionModels, so a message that comes through
    // these registrations finds the cached part pointers already set.
    for (eMsg id : mLisenMs_) MsgMgr::Instance()->Regist(id, this);
    AndroidBackInvoke::Regist(this);
    // Both managers are static and outlive a view, so whatever an earlier table left is dropped
    // here. This has to precede eGameViewCreate: a hand set up by a listener in answer to that
    // message would otherwise be thrown away again.
    CardOperatorManager::StaticRelease();
    CardGroupManager::StaticRelease();
    Tell(eMsg::eGameViewCreate);

    // Only the host of a private table gets Start and Invite. On any private table the remove
    // button on the heads is left alone; on a public one it is hidden.
    const auto state = GameChoice::Get().ePrivateGameState;
    mIsHost = state == ePrivateGameState::PrivateMaster;
    ShowNode(n.Start_tr, mIsHost);
    ShowNode(n.Invite_tr, mIsHost);
    if (state != ePrivateGameState::NoPrivate)
        RefPrivateGameBtn();
    else if (mGameHead_)
        mGameHead_->HiddenRemoveBtn();

    // The label grows with its text inside fixed bounds: one that would prefer a width of 12 still
    // gets 30, and one that would prefer 700 stops at 500. The backing on the parent then follows
    // the label, with its own padding.
    if (Node* number = n.ChipNum_tr ? n.ChipNum_tr->GetChild(0) : nullptr) {
        auto* size = number->GetOrAdd<CustomSizeFilter>();
        size->mHorClamp = {30, 500};
        size->mVertiClamp = {30, 100};
        size->horizontalFit(CustomSizeFilter::PreferredSize);
        size->verticalFit(CustomSizeFilter::PreferredSize);
        n.ChipNum_tr->GetOrAdd<TextBackLayout>()->mPading = {20, 0, 0, 0};
    }
}

// Builds the parts in a fixed order: heads, the parts common to these tables, the creator's own,
// then Init for each, and last the cached pointers. Without a creator it stops at once and the
// pointers stay null, which is why callers test them before use.
void game_view::CreateFunctionModels() {
    auto& n = mNodes;
    const auto creator = EnterGameConfigData::Get()->mGameCreator;
    if (!creator) return LogError("no game has made this table's parts");
    // The position in this list is the number of the head, from 0 for the own one to 5.
    // CreateHeadTool keeps the same index in its result, so a missing node leaves a gap and does
    // not shift the others.
    mHeadInfo_ = creator->CreateHead({n.Head0_tr.Get(), mOwn.Head1_tr.Get(), mOwn.Head2_tr.Get(), n.Head3_tr.Get(),
                                      mOwn.Head4_tr.Get(), mOwn.Head5_tr.Get()});
    // Must come before creator->Init: it assigns the whole list, and would wipe out whatever the
    // creator had added through AddGameViewFunction.
    AddStaticFunctionModel();
    creator->Init(*this);
    // Parts are initialised in list order, the common ones before those of the creator. An Init
    // must not call AddGameViewFunction, since growing the vector would invalidate this loop. The
    // centres gathered here are bare pointers; mModelFunctions_ owns them.
    for (auto& model : mModelFunctions_) {
        model->Init(*this);
        if (auto* center = dynamic_cast<IGameCenter*>(model.get())) mGameCenters.push_back(center);
    }
    // Cached only after every Init has run. A part that needs another one during its own Init has
    // to ask GetFunctionModel, because these members are not yet set at that point.
    m3DPoses_ = GetFunctionModel<Gin3DPosModel>();
    mTable_ = GetFunctionModel<GinTableModel>();
    mShowPile_ = GetFunctionModel<ShowPileAreaModel>();
    mGameHead_ = GetFunctionModel<IGameViewHead>();
    mChatPop_ = GetFunctionModel<IChatPop>();
    mCardGroupFunc = GetFunctionModel<IGroupCardFunc>();
}

void game_view::AddStaticFunctionModel() {
    // Gin3DPosModel stands first, so its card and chip places are filled in before any later part
    // is initialised.
    mModelFunctions_ = {std::make_shared<Gin3DPosModel>(),     std::make_shared<GinTableModel>(),
                        std::make_shared<ShowPileAreaModel>(), std::make_shared<NetState>(),
                        std::make_shared<GinKnockTable>(),     std::make_shared<TurnAdvice>()};
}

void game_view::AddGameViewFunction(std::vector<std::shared_ptr<IGameViewFunctionModel>> models) {
    // Null entries are skipped, so the loops over the parts need no test. A part added after
    // CreateFunctionModels has run its loop gets no Init from it, yet would still be closed in
    // OnRelease.
    for (auto& model : models)
        if (model) mModelFunctions_.push_back(std::move(model));
}

void game_view::OnHide() {
    UIBase::OnHide();
    ReleaseHand();
}

// Runs on hiding and again on release, so both calls must cope with finding nothing left. The
// group part is absent when no creator supplied one.
void game_view::ReleaseHand() {
    CardOperatorManager::StaticRelease();
    if (mCardGroupFunc) mCardGroupFunc->DestoryAll();
}

void game_view::OnRelease() {
    // Stops whatever still moves before any node is destroyed. The two halves are walked
    // separately because after SplitView the table half is no longer a child of this view, and a
    // search from the view's own node would miss it.
    for (Node* part : {mNodes.firstView_tr.Get(), mNodes.secondView_tr.Get()}) {
        std::vector<IAni*> moving;
        if (part) part->CollectInChildren(moving, true);
        for (IAni* ani : moving) ani->ClearAni(false);
    }
    UIBase::OnRelease();
    // Sent while the parts are still open, so a listener can use them one last time; the loop
    // further down closes them.
    Tell(eMsg::eGameViewClose);
    for (eMsg id : mLisenMs_) MsgMgr::Instance()->UnRegist(id, this);
    AndroidBackInvoke::Unregist(this);
    if (mNodes.secondView_tr) mNodes.secondView_tr->Destroy();  // it has left the view
    // Close comes before ReleaseHand, which still calls into mCardGroupFunc. That is possible
    // because closing a part does not remove it from the list that owns it.
    for (auto& model : mModelFunctions_) model->Close();
    ReleaseHand();
    // They still hang below what has just gone, and are saved before the frame ends.
    GinVodiCache::Instance()->AddSingleCard2Cache();
}

// --- The bus

bool game_view::HandleMsg(int, eMsg id, const Extra& extra) {
    const IGameData* game = IGameData::Get();
    // Messages that make sense without a game are dealt with first. The second switch is reached
    // only when there is one, so the methods it calls can use IGameData::Get() without a test.
    // Only the back key ever returns true, meaning that it has been used up.
    switch (id) {
        case eMsg::eEnterGameStageEnd:
            SplitView();
            return false;
        case eMsg::eNotifyGameBegin:
            PrivaterGameBegin();
            // Set before ShowWaitRivalText, which reads it twice: to let the host see the text at
            // all and to choose the words. The text is refreshed only if it is already up, so the
            // message never brings it onto the screen by itself.
            mIsAnnounced_ = true;
            if (mOwn.WaitRival_txt && mOwn.WaitRival_txt->GetNode()->IsSelfActive()) ShowWaitRivalText();
            return false;
        case eMsg::eGameChatInput:
        case eMsg::eClearGameChat:
            FreshChatRedPoint();
            return false;
        case eMsg::eShowGameChatPop:
            if (auto* chat = Read<eMsg::eShowGameChatPop>(extra); chat && mChatPop_) mChatPop_->ShowPop(*chat);
            return false;
        case eMsg::eAndroidBack:
            // During the tutorial the key is left to others. Otherwise the first press closes an
            // open panel, and only when there was none to close does it ask to leave the game.
            if (Tutorial::IsInTutorial()) return false;
            if (auto* buttons = GetFunctionModel<GinBtnsListenerBase>(); buttons && buttons->ClosePanel()) return true;
            Tell(eMsg::eClickExitGame);
            return true;
        default:
            break;
    }
    if (!game) return false;
    switch (id) {
        case eMsg::eFreshTurn:
            FreshTurn();
            break;
        case eMsg::ePickCard:
            PickCard();
            break;
        case eMsg::eFreshCards:
            FreshPokes(Read<eMsg::eFreshCards>(extra).value_or(-1));
            break;
        // The three discard messages split the work: eDiscardAni only moves the card on the table,
        // eDiscardCard only takes it out of the hand, and eForceDiscard does both through
        // ForceDiscard.
        case eMsg::eDiscardAni:
            if (mTable_) mTable_->SelfDiscardCard(game->GetDiscardCard());
            break;
        case eMsg::eDiscardCard:
            if (mCardGroupFunc) mCardGroupFunc->DiscardCard(IGameData::MakeCard(game->GetDiscardCard()));
            break;
        case eMsg::eForceDiscard:
            ForceDiscard();
            break;
        case eMsg::eRivalDisCard:
            if (auto* discard = game->GetRivalDiscardCard(); discard && mTable_)
                mTable_->RivalDiscardCard(IGameData::MakeCard(discard->card()), discard->id());
            break;
        case eMsg::eRivalPickCard:
            if (mTable_) mTable_->RivalPickCard();
            ShowRemainCards();
            break;
        default:
            break;
    }
    return false;
}

// --- Onto the table

/// The camera has arrived: what lies on the table leaves the screen for its place there.
void game_view::SplitView() {
    auto* scene = SceneUIInfoMgr::Instance();
    Node* table = mNodes.secondView_tr.Get();
    Camera* camera = scene->mUiCamera();
    if (!table || !camera) return;
    auto* canvas = table->GetOrAdd<Canvas>();
    canvas->SetSpace(Canvas::eWorld);  // first: it would fit itself to the screen below its new parent
    // The table becomes a sibling of the view. From here on, hiding or destroying the view no
    // longer takes it along, so ShowTable and OnRelease have to do that themselves.
    table->SetParent(GetNode()->GetParent());
    canvas->SetCamera(camera);
    // One below the view's own order, so that buttons and texts of the first half are drawn over
    // the table.
    canvas->SetOrder(GetSortingOrder() - 1);
    FitTable();
    // The exchange yields false only the first time, so a repeated eEnterGameStageEnd places the
    // table again but does not add a second resize listener. The flag also has to be set before
    // ShowTable, which does nothing without it.
    if (!std::exchange(mIsSplit_, true)) GetNode()->Add<WhenResized>(Action(this, &game_view::Refit));
    // The view may be hidden at the moment the camera arrives, and the table must then start out
    // hidden as well.
    ShowTable(GetNode()->IsActive());
    PlaceOnTable();
    Tell(eMsg::eSplitViewEnd);
}

/// The table's canvas fills the screen, as the camera sees it from its place.
void game_view::FitTable() {
    auto* scene = SceneUIInfoMgr::Instance();
    Node *table = mNodes.secondView_tr.Get(), *rig = scene->mRoot();
    table->SetSize(GetNode()->GetSize());
    table->SetLocalScale(scene->mDefaultScale());
    // Puts the canvas mUIDis in front of the rig, along the way the rig faces. With an unrotated
    // rig at (0, 2, 0) and a distance of 10 it lands at (0, 2, 10).
    table->SetPosition(rig->GetPosition() + rig->GetRotation() * Vec3(0, 0, scene->mUIDis()));
    // Remembered as the starting point from which Refit measures how far the camera has moved
    // since.
    mFittedTo_ = scene->mCameraPos();
}

/// The camera has taken the canvas along to its new place. What lies on the felt, off that canvas, goes back to where
/// it lay.
void game_view::Refit() {
    Node* table = mNodes.secondView_tr.Get();
    if (!table || !mNodes.pileCard_tr) return;
    auto* scene = SceneUIInfoMgr::Instance();
    // How far the camera has gone since the last fit, and so how far the canvas and its children
    // were carried with it. FitTable overwrites mFittedTo_, so this must be worked out before it
    // is called.
    const Vec3 moved = scene->mCameraPos() - mFittedTo_;
    std::vector<std::pair<Node*, Vec3>> lying;
    // A child more than 1 off the canvas plane counts as lying on the felt. Its old place is its
    // present one less the camera's move: carried to z 7 by a move of 2, it belongs at 5. All are
    // gathered before FitTable, which would shift them again.
    for (Node* layer : {table, mNodes.pileCard_tr->GetParent(), mNodes.backCardParent_tr.Get()})
        for (Node* n : layer->GetChildren())
            if (std::abs(n->GetLocalPosition().z) > 1) lying.emplace_back(n, n->GetPosition() - moved);
    // Taken before FitTable puts the scale back to the default. If the canvas had gone to 0.8 of
    // it, a print at scale 1 is set to 0.8 below, and 0.8 × 1 before equals 1 × 0.8 after, so its
    // size on the table stays the same.
    const float shrunk = table->GetLocalScale().x / scene->mDefaultScale();
    FitTable();
    for (auto& [n, at] : lying) n->SetPosition(at);
    for (auto* center : mGameCenters)
        if (Node* print = center->GetPrint()) print->SetLocalScale(print->GetLocalScale() * shrunk);
    // Only the buttons and the info are placed afresh; the remaining pieces were put back by
    // position above.
    GameViewUtil::PlaceOnTable({.buttons = mOwn.TableBtnRoot_tr.Get(), .info = mOwn.TableInfoRoot_tr.Get()});
    SetHeadSrcPos();
}

void game_view::ShowTable(bool show) {
    // Before the split the table is still a child of the view and is shown and hidden with it, so
    // there is nothing to do.
    if (!mIsSplit_) return;
    ShowNode(mNodes.secondView_tr, show);
    // The node for 3D things is created apart from the view and needs its own switch.
    if (Node* things = m3DPoses_ ? m3DPoses_->M3DParent_() : nullptr) things->SetActive(show);
}

void game_view::PlaceOnTable() {
    auto& n = mNodes;
    GameViewUtil::PlaceOnTable({.pileCard = n.pileCard_tr.Get(),
                                .joker = mOwn.Joker_tr.Get(),
                                .discards = n.Table_tr.Get(),
                                .declareArea = mOwn.area_declare_tr.Get(),
                                .pointer = n.Pointer_tr.Get(),
                                .glow = n.circleBlure_tr.Get(),
                                .ginLock = n.GinLock_tr.Get(),
                                .buttons = mOwn.TableBtnRoot_tr.Get(),
                                .info = mOwn.TableInfoRoot_tr.Get()});
    // The centres are set up here and not along with the other parts, so that the pieces above
    // already have their places on the table.
    for (auto* center : mGameCenters) center->InitCenter(*this);
    SetHeadSrcPos();
}

void game_view::SetHeadSrcPos() {
    auto& n = mNodes;
    // Counts up for a missing head too, so each head keeps its own place: without Head2_tr,
    // Head3_tr still gets pos1 + 2. The own head is not in the list, as it stays on the screen
    // half.
    int seat = static_cast<int>(e3DPos::pos1);
    for (Node* head :
         {mOwn.Head1_tr.Get(), mOwn.Head2_tr.Get(), n.Head3_tr.Get(), mOwn.Head4_tr.Get(), mOwn.Head5_tr.Get()}) {
        if (head) GameViewUtil::SetScrPos(GetScenePos(static_cast<e3DPos>(seat)).pos, head);
        ++seat;
    }
}

// Head3_tr is the one rival seat left showing, which suits a table for two.
void game_view::HideSideSeats() {
    for (auto* seat : {&mOwn.Head1_tr, &mOwn.Head2_tr, &mOwn.Head4_tr, &mOwn.Head5_tr}) ShowNode(*seat, false);
}

// The slot's number is the index into the scene's list, with no bounds check, so the scene must
// hold an entry for each value passed in. The reference points into that list.
const Scene3dPosWarpItem& game_view::GetScenePos(e3DPos slot) const {
    return SceneUIInfoMgr::Instance()->mScenePos()[static_cast<size_t>(slot)];
}

// --- Turns

void game_view::FreshTurn() {
    // Done before anything can return early, so the last player's timer and warning sound stop
    // even when there is no new turn to show.
    if (mGameHead_) mGameHead_->DisableAllHeadTimerAndOverTimeAudio();
    const IGameData* game = IGameData::Get();
    const auto* turn = game->GetTurnData();
    if (!turn) return;
    // A rival's turn takes down the pile's animation instead. A game that is being rebuilt still
    // plays the sound but does not vibrate.
    if (RoleInfo::Instance()->isSelfId(turn->id())) {
        PlaySound(eSound::eMyTurn);
        if (SystemSetting::Instance()->Vibration() && !game->isRebuild()) Platform::Get().device->Vibrate(500);
    } else if (mShowPile_) {
        mShowPile_->HideAni();
    }
    // Asked first: the heads answer with some other one when there is no such player.
    auto* head = mGameHead_ && game->GetPlayerById(turn->id()) ? mGameHead_->GetHeadInfoById(turn->id()) : nullptr;
    // Leaving here also skips the up card, the stock and the count, which keep showing what they
    // did before.
    if (!head) return LogError("当前没有这个人:{}", turn->id());
    head->ShowTurn(static_cast<float>(game->GetTurnTime()));
    if (mTable_) mTable_->CheckTableFirstCard(turn->upcard());
    // Who came in the midst of a round has seen no deal.
    if (Node* stock = mNodes.pileCard_tr.Get(); stock && !stock->IsSelfActive()) {
        stock->SetActive(true);
        stock->SetPosition(GetScenePos(e3DPos::pilePos).pos);
    }
    ShowRemainCards();
}

void game_view::ShowRemainCards() {
    const IGameData* game = IGameData::Get();
    // Reached from turns and from picks on either side, with the number always read afresh from
    // the game, so repeated calls do no harm.
    if (!game || !mOwn.RemainCard_txt) return;
    mOwn.RemainCard_txt->SetText(std::to_string(game->GetRemainCardNum()));
    if (Node* ground = mNodes.pileCard_tr ? mNodes.pileCard_tr->Find("count") : nullptr) ground->SetActive(true);
}

// Takes the card the server granted, flies it to its spot beside the hand and only then hands it
// to the group part. A negative value means there is no card and ends the matter early.
void game_view::PickCard() {
    const IGameData* game = IGameData::Get();
    ShowRemainCards();
    const GinVodiData data = IGameData::MakeCard(game->GetPickCard());
    if (data.mValue < 0 && mShowPile_) mShowPile_->HideAni();  // it was refused
    if (data.mValue < 0 || !mNodes.CardPos_tr) return;
    // Asked before GetSingleCard fetches the card. One already on the pile flies from where it
    // lies; any other is first set down at the stock.
    const bool wasOnPile = GinVodiMono::IsContainCard(data);
    GinVodiMono* card = GinVodiMono::GetSingleCard(data, mNodes.CardPos_tr.Get());
    if (!card) return;
    Node* n = card->GetNode();
    if (!wasOnPile && mNodes.pileCard_tr) n->SetPosition(mNodes.pileCard_tr->GetPosition());
    card->SetScaleRotateOri();
    card->SetTranseColor();

    // Runs when the flight ends, or directly when there is none. The view may have gone by then,
    // hence the guarded reference, and it is tested again after PickCard because that call may end
    // the view. mFlying_ is cleared first, so a refresh set off by PickCard counts the card in.
    auto land = [self = Ref(this), data] {
        if (!self) return;
        self->mFlying_ = -1;
        if (self->mCardGroupFunc) self->mCardGroupFunc->PickCard(data);
        const IGameData* game = IGameData::Get();
        const bool mustDiscard = game && game->isTurnPickCard();  // else the server has done it meanwhile, or refused
        if (self && self->mShowPile_ && mustDiscard) self->mShowPile_->ShowAni();
    };
    // A game being rebuilt shows the outcome without the flight, as does a layout with no spot to
    // fly to.
    if (game->isRebuild() || !mOwn.pickCardPos_tr) return land();
    mFlying_ = data.mValue;
    const Vec3 from = n->GetPosition(), to = mOwn.pickCardPos_tr->GetPosition();
    // The card ends with the tilt of index 13 in a hand of 14, so it already leans like its
    // neighbours when it lands.
    const Quat turn = n->GetLocalRotation(), end = CardOperatorManager::GetOrgPosAndRot(13, 14).turn;
    // The step function holds the node as a bare pointer, so the flight is tied to that node as
    // its owner. At t = 0.5 the card is halfway between the two points and halfway through the
    // turn.
    mPickFlight_ = ValueTo(0, 1, .3f, [=](float t) {
                       n->SetPosition(glm::mix(from, to, t));
                       n->SetLocalRotation(glm::slerp(turn, end, t));
                   }).SetOwner(n);
    mPickFlight_.OnComplete(land);
    SingleAnimation::Get(n)->ShowAni(mPickFlight_);
    CastShadow(n, .3f);
    // Has to come after the flight has started: ReCreatCardObs leaves the card out only while
    // mFlying_ names it and the flight is alive. Called earlier, the hand would lay it out as one
    // of its own and pull it off its path.
    FreshPokes(-1);  // the others make room
    n->SetAsFirst();
}

void game_view::ForceDiscard() {
    // Read once, before the calls that may change the game. The hand goes first here and the table
    // second, the reverse of DiscardCard, and IsAlive is asked in between because the first call
    // may close the view.
    const CardValue card = IGameData::Get()->GetDiscardCard();
    if (mCardGroupFunc) mCardGroupFunc->ForceDiscardCard(IGameData::MakeCard(card));
    if (mTable_ && IsAlive()) mTable_->SelfDiscardCard(card);
}

// Can be called from outside the message switch, so unlike ForceDiscard it tests for a game
// itself.
void game_view::DiscardCard() {
    const IGameData* game = IGameData::Get();
    if (!game) return;
    const CardValue card = game->GetDiscardCard();
    if (mTable_) mTable_->SelfDiscardCard(card);
    if (mCardGroupFunc && IsAlive()) mCardGroupFunc->DiscardCard(IGameData::MakeCard(card));
}

// --- The own hand

void game_view::InitCardOperatorAndGroupOperator(ICardOperator* oper) {
    LogWarning("opercenter is init!!!!");
    auto* hand = CardOperatorManager::Instance();
    // Must be set before ReCreatCardObs runs below, which reads the cards through it and would
    // return an empty list without it.
    hand->mOperCenter = oper;
    // Only some games sort the hand into groups; for the others CardGroupManager is not touched.
    if (oper->mIsNeedGroup()) CardGroupManager::Instance()->InitGroupData(oper->mCards(), mOwn.GroupPos_tr.Get());
    hand->InitCardsData(ReCreatCardObs(),
                        std::make_unique<ThrowCardRange>(*this, SceneUIInfoMgr::Instance()->mUiCamera()));
}

// Rebuilds the list of card nodes in the order of the hand's data. The result is a reference to
// the member, so the next call changes what an earlier caller still holds.
const std::vector<Ref<Node>>& game_view::ReCreatCardObs() {
    mCardsOb_.clear();
    const ICardOperator* hand = CardOperatorManager::Instance()->mOperCenter;
    if (!hand || !mNodes.CardPos_tr) return mCardsOb_;
    for (auto& data : hand->mCards()) {
        // It joins when it arrives. If something ended its flight, it is in the hand already.
        if (data.mValue == mFlying_ && mPickFlight_.IsAlive()) continue;
        GinVodiMono* card = GinVodiMono::GetSingleCard(data, mNodes.CardPos_tr.Get());
        if (!card) continue;
        if (!hand->HasWildCards()) card->SetPureData(data);
        mCardsOb_.push_back(card->GetNode());
    }
    return mCardsOb_;
}

void game_view::FreshPokes(CardValue) {
    // Exists is asked first so that a late refresh, after ReleaseHand, does not go through
    // Instance for a hand that is gone.
    if (!CardOperatorManager::Exists() || !CardOperatorManager::Instance()->mOperCenter) return;
    const auto& cards = ReCreatCardObs();
    auto* hand = CardOperatorManager::Instance();
    // The second value is how many cards belong to the hand but are not laid out. With 14 cards
    // and one in flight, 13 nodes are passed along with 1.
    hand->RefreshCardList(cards, hand->mOperCenter->mCards().size() - cards.size());
}

void game_view::SetCardJokerShow() {
    // Works on the list from the last ReCreatCardObs, so a card still in flight is not reached. An
    // entry whose node has since gone reads as null and is skipped.
    for (auto& card : mCardsOb_)
        if (auto* widget = card ? card->Get<GinVodiMono>() : nullptr) widget->EnableJoker(true);
}

void game_view::HideHandCard(bool immediately) {
    ShowNode(mOwn.points, false);  // they were those of the hand
    Node* hand = mNodes.CardPos_tr.Get();
    if (!hand) return;
    // Only the height changes, to the value configured as dropDown; the sideways position is kept.
    const Vec2 down{hand->GetAnchoredPosition().x, XLuaMgr::Instance()->mViewEffect.GetFloat("dropDown")};
    if (immediately) return hand->SetAnchoredPosition(down);
    SingleAnimation::Get(hand)->ShowAni(MoveAnchoredTo(hand, down, .5f));
}

// --- Panels and texts

void game_view::ShowWaitRivalText() {
    // A host sees no waiting text until the game is announced; Start and Invite are on the screen
    // until then.
    if ((mIsHost && !mIsAnnounced_) || !mOwn.WaitRival_txt) return;
    Text* text = mOwn.WaitRival_txt.Get();
    Node* n = text->GetNode();
    n->SetActive(true);
    // EndShowWaitRivalText leaves the scale at 0, so activating the node alone would show nothing.
    n->SetLocalScale(1);
    const bool isGuest = GameChoice::Get().ePrivateGameState == ePrivateGameState::PrivateGuest;
    // The announcement outranks being a guest. In all other cases this stays empty, and the words
    // come from WaitingWords according to how many have sat down.
    const std::string given = mIsAnnounced_ ? Localization::GetStr("TIPS_PJ_017")
                              : isGuest     ? Localization::GetStr("TIPS_PJ_013")
                                            : "";
    // Called every half second. The player count is read anew each time, so the text follows
    // people coming and going, while the number of seats is taken once. The prepared words are
    // used only from two players on. The dots run 0, 1, 2, 3 and start over.
    auto show = [text, given, seats = RummyGame::CountSeats(), dots = 0]() mutable {
        const auto* game = IGameData::Get();
        const int players = game ? game->GetPlayerCount() : 0;
        const std::string words = given.empty() || players < 2 ? WaitingWords::Of(players, seats) : given;
        text->SetText(words + std::string(static_cast<size_t>(dots), '.'));
        dots = (dots + 1) % 4;
    };
    // Loops without end and writes through a bare pointer to the text, so it has to be stopped by
    // EndShowWaitRivalText or by the clearing in OnRelease.
    SingleAnimation::Get(n)->ShowAni(Sequence().Call(show).Interval(.5f).SetLoops(-1));
}

void game_view::EndShowWaitRivalText() {
    if (!mOwn.WaitRival_txt) return;
    Node* n = mOwn.WaitRival_txt->GetNode();
    n->SetActive(false);
    n->SetLocalScale(0);
    // Hiding the node is not enough: this ends the endless loop that keeps rewriting the text.
    SingleAnimation::Get(n)->ClearAni();
}

void game_view::EnableHistoryCardBtn() {
    Node* n = mOwn.TableBtnRoot_tr.Get();
    if (!n) return;
    // A rebuilt game shows the buttons at full size straight away, with no bounce.
    if (const auto* game = IGameData::Get(); game && game->isRebuild()) return n->SetLocalScale(1);
    SingleAnimation::Get(n)->ShowAni(ScaleTo(n, Vec3(1), .2f).SetEase(eEase::eOutBounce));
}

void game_view::ShowGameCenter(bool show) {
    for (auto* center : mGameCenters) show ? center->Show() : center->Hide();
}

void game_view::SetPointTxtNum(int num) {
    if (!mPointTxt_) return;
    const auto* game = IGameData::Get();
    // Sets the number without counting up to it, since on a rebuild nothing has just changed.
    if (game && game->isRebuild()) return mPointTxt_->InitFromNum(num);
    mPointTxt_->SetToNum(num);
    mPointTxt_->ShowAniOnlyNumber();  // nothing can float up there: buttons stand above it
}

// The number decides several things. 0 shows the given text on btn_declare1; any other, say 5,
// shows GV_14 filled with 5 on btn_declare3. It also goes to the point counter, even when show is
// false, unless it is the largest int, which leaves the counter as it was.
void game_view::EnableGinKikeInfo(bool show, int num, std::string_view text) {
    ShowNode(mNodes.GinLock_tr, show);
    if (show) {
        static constexpr Color kOnGold = Color::Hex(0x43260f), kOnGreen = Color::Hex(0xfff6e2);
        if (mNodes.declareTime_txt) {
            mNodes.declareTime_txt->SetText(num ? Localization::Format("GV_14", num) : std::string(text));
            mNodes.declareTime_txt->SetColor(num ? kOnGreen : kOnGold);
        }
        if (auto* image = mNodes.GinLock_tr ? mNodes.GinLock_tr->Get<Image>() : nullptr)
            image->SetSprite(fmt::format("ui_atlas/cards/{}", num ? "btn_declare3" : "btn_declare1"));
    }
    if (num != std::numeric_limits<int>::max()) SetPointTxtNum(num);
    Tell(eMsg::eShowGinKnock, show);
}

void game_view::DisableTopUIs() {
    RoomHooks::Get().people.hideFaces();
    if (auto* buttons = GetFunctionModel<GinBtnsListenerBase>()) buttons->ClosePanel();
    // Panels are closed by name, so a new one that can lie over the table has to be added here to
    // be closed along with the rest.
    CloseOverTable(this, {"jiesuan_view", "gamechat_view", "gamechat_view_v1", "buyemoji_view_v1", "globalChat_view",
                          "roleinfo_view_v2", "help_view", "innerStore_view"});
    if (mNodes.secondView_tr) Engine::Get().GetInput().Arrives(mNodes.secondView_tr.Get());
}

void game_view::DisableAllTableThing() {
    auto& n = mNodes;
    // Things are scaled to 0 and stay active. FreshTurn therefore does not take the stock for one
    // that was never dealt, and does not put it out again.
    if (n.pileCard_tr) n.pileCard_tr->GetParent()->SetLocalScale(0);
    for (auto* thing : {&n.pileCard_tr, &n.Table_tr, &mOwn.TableBtnRoot_tr, &n.OutBtns_tr, &n.Sort_tr, &n.Group_tr})
        SetScale(*thing, 0);
    if (mShowPile_) mShowPile_->HideAni();
    // The largest int keeps the points on show while the button goes away.
    EnableGinKikeInfo(false, std::numeric_limits<int>::max(), "");
}

void game_view::SetBottomIconActive(bool show) {
    ShowNode(mNodes.chatBtn_tr, show);
    ShowNode(mNodes.emojiBtn_tr, show);
}

ButtonWarp* game_view::getButton(const Node* node) const {
    // A null node is never a key, so asking with a node the layout lacks also gives null.
    auto i = mBtns_.find(node);
    return i == mBtns_.end() ? nullptr : i->second.Get();
}

void game_view::FreshChatRedPoint() {
    const int unread = ChatRedPoint::Instance()->Count();
    // With nothing unread the bubble shrinks to 0. The figure stops at 50, so 73 unread messages
    // read as 50.
    SetScale(mOwn.chatPop_tr, unread < 1 ? 0.f : 1.f);
    if (mOwn.chatPop_txt) mOwn.chatPop_txt->SetText(std::to_string(std::min(unread, 50)));
}

// --- Private tables

void game_view::PrivaterGameBegin() {
    ShowNode(mNodes.Start_tr, false);
    ShowNode(mNodes.Invite_tr, false);
}

void game_view::RefPrivateGameBtn() {
    // For the host alone; it sets the Start button by the present number of players, so it has to
    // be called again whenever that changes. With no game yet, or fewer than two players, the
    // button is disabled.
    if (!mIsHost) return;
    const IGameData* game = IGameData::Get();
    auto* start = getButton(mNodes.Start_tr.Get());
    if (!start) return;
    start->mDisableStr("TIPS_PJ_006");
    start->SetBtnState(game && game->GetPlayerCount() >= 2 ? ButtonWarp::eNormal : ButtonWarp::eDisable);
}

// Puts one copy of the named head prefab below each parent and keeps the parents' index in the
// result. A null parent leaves its entry empty, and if the prefab has no template all entries stay
// empty, so callers must test each head.
HeadInfos GameViewUtil::CreateHeadTool(const HeadParents& parents, std::string_view name,
                                       std::unique_ptr<GameViewHeadInfo> (*make)(Node*)) {
    HeadInfos heads;
    const Asset head = AssetManager::Instance()->LoadAsset(eAssetType::Template,
                                                           fmt::format("Assets/client_res/prefab/ui/{}.prefab", name));
    for (size_t i = 0; i < heads.size() && head.mTemplate; ++i) {
        if (!parents[i]) continue;
        Node* n = head.mTemplate->Clone(parents[i]);
        n->SetAnchoredPosition(Vec2(0));
        heads[i] = make(n);
    }
    return heads;
}

// --- Gin3DPosModel

void Gin3DPosModel::Init(game_view&) {
    // Counts on from a first slot, so the slots of a run must have consecutive values in e3DPos:
    // the third chip place is chip0 + 2.
    auto at = [this](e3DPos first, size_t i) { return GetPos(static_cast<e3DPos>(static_cast<size_t>(first) + i)); };
    // Index 0 comes from a slot of its own; the other five follow from pos1_cardPos1, shifted by
    // one, so i = 0 fills index 1.
    mCardPoses_[0] = GetPos(e3DPos::cardPos0);
    for (size_t i = 0; i < 5; ++i) mCardPoses_[i + 1] = at(e3DPos::pos1_cardPos1, i);
    for (size_t i = 0; i < 6; ++i) mChipPoses_[i] = at(e3DPos::chip0, i);
    // Between the table and what the views draw.
    Node* things = Node::Create("game_view3dParent");
    // Created without the view as parent, so it does not follow the view when that is hidden or
    // destroyed; ShowTable switches it and Close removes it.
    m3DParent_ = things;
    auto* canvas = things->Add<Canvas>();
    canvas->SetSpace(Canvas::eWorld);
    canvas->SetCamera(SceneUIInfoMgr::Instance()->mUiCamera());
    canvas->SetOrder(1);
    things->SetLocalPosition(Vec3(0));  // a new canvas has taken its place on the screen
    things->SetLocalRotation(Quat(1, 0, 0, 0));
    // Lets children be laid out in pixels: kPixelsPerUnit of them measure one unit of the world.
    things->SetLocalScale(1 / kPixelsPerUnit);
}

void Gin3DPosModel::Close() {
    // The reference may already be empty, either because Init never ran or because the node has
    // gone.
    if (m3DParent_) m3DParent_->Destroy();
}

const Scene3dPosWarpItem& Gin3DPosModel::GetPos(e3DPos pos) const {
    return SceneUIInfoMgr::Instance()->mScenePos()[static_cast<size_t>(pos)];
}

Node* Gin3DPosModel::mChip() const {
    // The chip belongs to the scene, so Close leaves it alone.
    return SceneUIInfoMgr::Instance()->mChipOb();
}

}  // namespace cr
