/*
 * Shows the wheel's tasks in a panel with two tabs, kept as a single shared instance under the top
 * view. Instance builds it on first use, inactive and shifted by orgPosY; Open refills the rows,
 * asks for the wheel's data and slides it into place. Hide slides and fades it out but keeps it
 * for the next Open, while Close destroys it at once.
 */
#include "rewards/inner_dial.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/localization.h"
#include "core/tabs.h"
#include "core/top_view.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/image.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/wheel_door.h"

namespace cr {
namespace {

struct TaskRow {
    Node* done;
    Image* notYet;
    Text *condition, *progress;
};
// The paths are relative to a row, so one table serves the rows of both pages.
const ViewNodes<TaskRow> kTaskRow("innerDial_view", "mainNode/inside_tr/item_0",
                                  {{"finishNode", &TaskRow::done},
                                   {"notFinishNode", &TaskRow::notYet},
                                   {"conditionDesLabel", &TaskRow::condition},
                                   {"progressLabel", &TaskRow::progress}});

constexpr float orgPosY = 400, animationTime = .5f;

}  // namespace

const ViewNodes<innerDial_view::Nodes> innerDial_view::kNodes(
    "innerDial_view", {{"back_tr", &Nodes::mask},
                       {"mainNode/btnClose", &Nodes::close},
                       {"mainNode/{}", &Nodes::pages, {"inside_tr", "outside_tr"}},
                       {"mainNode/{}/titleDesLabel", &Nodes::titles, {"inside_tr", "outside_tr"}},
                       {"mainNode/{}", &Nodes::tabs, {"btnTabInside", "btnTabOutside"}},
                       {"mainNode/{}/choose", &Nodes::tabMarks, {"btnTabInside", "btnTabOutside"}},
                       {"mainNode/inside_tr/item_{}", &Nodes::insideRows},
                       {"mainNode/outside_tr/item_{}", &Nodes::outsideRows}});

// Returns null when there is no top view or the prefab cannot be made. The container under the top
// view is looked up before it is added, so a panel rebuilt after Close reuses it.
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
    const Nodes& nodes = _instance->mNodes = kNodes.Find(n);
    BackKey::Set(n, {_instance.Get(), &innerDial_view::Hide}, {nodes.mask, nodes.close});
    Tabs::Set(n, Tabs::Join(nodes.tabs, nodes.tabMarks, nodes.pages), {})->Choose(0);
    return _instance.Get();
}

void innerDial_view::Open() {
    isShow = true;
    InitData();
    AskForWheel();
    GetNode()->SetActive(true);
    // Undoes what Hide leaves behind: the closing mark, and an alpha that has faded to 0 and would
    // keep the panel invisible.
    BackKey::EndClosing(GetNode());
    GetNode()->GetOrAdd<OpacityGroup>()->SetAlpha(1);
    SingleAnimation::Get(GetNode())->ShowAni(
        MoveAnchoredTo(GetNode(), {0, 0}, animationTime, eAxis::eY).SetEase(eEase::eOutBack));
}

void innerDial_view::Hide() {
    // A Hide during the closing ends here, so sound and animation do not start twice.
    if (!BackKey::BeginClosing(GetNode())) return;
    PlaySound(kCloseSound);
    isShow = false;
    SingleAnimation::Get(GetNode())->ShowAni(
        Sequence()
            .Append(MoveAnchoredTo(GetNode(), {0, orgPosY}, animationTime, eAxis::eY))
            .Join(FadeTo(GetNode()->GetOrAdd<OpacityGroup>(), 0, animationTime))
            .Call([n = Ref(GetNode())] {
                if (n) n->SetActive(false);
            }));
}

void innerDial_view::Close() {
    if (_instance) _instance->GetNode()->Destroy();
    _instance = nullptr;
}

void innerDial_view::InitData() {
    ShowText(mNodes.titles[0], Localization::GetStr("LUCKY_SPIN_03"));
    ShowText(mNodes.titles[1], Localization::GetStr("LUCKY_SPIN_02"));
    // The tasks list the outside page first, whereas titles and tabs put the inside page at index
    // 0.
    ShowTasks(mNodes.outsideRows, 0, Color::Hex(0xff4682));
    ShowTasks(mNodes.insideRows, kRows, Color::Hex(0xcb6afb));
}

void innerDial_view::ShowTasks(const std::array<Ref<Node>, kRows>& rows, int first, Color done) {
    const auto& tasks = XLuaMgr::Instance()->spin_condition;
    const auto& progress = Rewards::Get().spinTaskStateList;
    for (int i = 0; i < kRows; ++i) {
        const TaskRow row = kTaskRow.Find(rows[i].Get());
        // Progress counts from 0 and the spin_condition table from 1: the second inside row is
        // task kRows + 1 and reads entry kRows + 2.
        const int task = first + i, target = tasks.GetInt(task + 1, "count");
        // Progress may be shorter than the task list, for instance before it has arrived; the
        // tasks beyond its end count as 0.
        const int now = task < std::ssize(progress) ? progress[task] : 0;
        const bool isDone = now >= target;
        ShowNode(row.done, isDone);
        row.notYet->GetNode()->SetActive(!isDone);
        row.notYet->SetSprite("ui_atlas/activity/" + tasks.GetStr(task + 1, "icon"));
        ShowText(row.condition, Localization::Format(tasks.GetStr(task + 1, "chars"), Amount(target)));
        ShowText(row.progress, Localization::Format("SHARED_24", Amount(now), Amount(target)));
        for (Text* text : {row.condition, row.progress}) text->SetColor(isDone ? done : Color::Hex(0x808080));
    }
}

}  // namespace cr
