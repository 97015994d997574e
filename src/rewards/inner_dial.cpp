#include "rewards/inner_dial.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/top_view.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/image.h"
#include "engine/template.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/wheel_door.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/innerDial_view",
                       {"back_tr", "mainNode/btnTabInside", "mainNode/btnTabOutside", "mainNode/btnClose",
                        "mainNode/inside_tr/titleDesLabel", "mainNode/inside_tr/item_0/finishNode",
                        "mainNode/outside_tr/item_2/notFinishNode", "mainNode/outside_tr/item_2/conditionDesLabel",
                        "mainNode/outside_tr/item_2/progressLabel"});

constexpr float orgPosY = 400, animationTime = .5f;
constexpr int kRows = 3;

}  // namespace

innerDial_view* innerDial_view::Instance() {
    if (_instance) return _instance.Get();
    top_view* top = UIManager::Instance()->GetTopView();
    Node* place = top ? top->GetNode()->Find("innerDial_view") : nullptr;
    if (top && !place) place = top->GetNewChildRoot("innerDial_view");
    Node* n = place ? Engine::Get().GetAssets().Make("prefab/ui/innerDial_view", place) : nullptr;
    if (!n) return nullptr;
    _instance = n->Add<innerDial_view>();
    n->SetAnchoredPosition({0, orgPosY});
    n->SetActive(false);
    BackKey::Set(n, {_instance.Get(), &innerDial_view::Hide}, {"back_tr", "mainNode/btnClose"});
    for (auto& [path, page] :
         {std::pair("mainNode/btnTabInside", pageType::inside), std::pair("mainNode/btnTabOutside", pageType::outside)})
        ButtonWarp::Get(n->Find(path), kClick)->SetClickFunc([page = page] { _instance->SetPage(page); });
    _instance->SetPage(pageType::inside);
    return _instance.Get();
}

void innerDial_view::Open() {
    isShow = true;
    InitData();
    AskForWheel();
    GetNode()->SetActive(true);
    BackKey::EndClosing(GetNode());
    SingleAnimation::Get(GetNode())->ShowAni(
        MoveAnchoredTo(GetNode(), {0, 0}, animationTime, eAxis::eY).SetEase(eEase::eOutBack));
}

void innerDial_view::Hide() {
    if (!BackKey::BeginClosing(GetNode())) return;
    PlaySound(kCloseSound);
    isShow = false;
    SingleAnimation::Get(GetNode())->ShowAni(
        MoveAnchoredTo(GetNode(), {0, orgPosY}, animationTime, eAxis::eY).OnComplete([n = Ref(GetNode())] {
            if (n) n->SetActive(false);
        }));
}

void innerDial_view::Close() {
    if (_instance) _instance->GetNode()->Destroy();
    _instance = nullptr;
}

void innerDial_view::InitData() {
    ShowText(GetNode(), "mainNode/outside_tr/titleDesLabel", Localization::GetStr("LUCKY_SPIN_02"));
    ShowText(GetNode(), "mainNode/inside_tr/titleDesLabel", Localization::GetStr("LUCKY_SPIN_03"));
    ShowTasks("mainNode/outside_tr", 0, Color::Hex(0xff4682));
    ShowTasks("mainNode/inside_tr", kRows, Color::Hex(0xcb6afb));
}

void innerDial_view::ShowTasks(const char* page, int first, Color done) {
    const auto& tasks = XLuaMgr::Instance()->spin_condition;
    const auto& progress = Rewards::Get().spinTaskStateList;
    for (int i = 0; i < kRows; ++i) {
        Node* row = GetNode()->Find(fmt::format("{}/item_{}", page, i));
        const int task = first + i, target = tasks.GetInt(task + 1, "count");
        const int now = task < std::ssize(progress) ? progress[task] : 0;
        const bool isDone = now >= target;
        ShowPart(row, "finishNode", isDone);
        ShowPart(row, "notFinishNode", !isDone);
        auto* icon = row->Find<Image>("notFinishNode");
        icon->SetSprite("ui_atlas/activity/" + tasks.GetStr(task + 1, "icon"));
        ShowText(row, "conditionDesLabel", Localization::Format(tasks.GetStr(task + 1, "chars"), Amount(target)));
        ShowText(row, "progressLabel", Localization::Format("SHARED_24", Amount(now), Amount(target)));
        for (const char* text : {"conditionDesLabel", "progressLabel"})
            row->Find<Text>(text)->SetColor(isDone ? done : Color::Hex(0x808080));
    }
}

void innerDial_view::SetPage(pageType page) {
    const bool isInside = page == pageType::inside;
    ShowPart(GetNode(), "mainNode/inside_tr", isInside);
    ShowPart(GetNode(), "mainNode/outside_tr", !isInside);
    auto show = [this](const char* name, const char* picture, bool on) {
        Node* tab = GetNode()->Find(name);
        tab->Get<Image>()->SetSprite(std::string("ui_atlas/cards/") + picture);
        tab->Find<Text>("label_txt")->SetColor(Color::Hex(on ? 0x43260f : 0xfff6e2));
    };
    show("mainNode/btnTabInside", isInside ? "pj_btn11" : "pj_btn1", isInside);
    show("mainNode/btnTabOutside", isInside ? "pj_btn22" : "pj_btn2", !isInside);
}

}  // namespace cr
