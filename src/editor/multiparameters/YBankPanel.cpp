/*
 * Shows the banks of a multiparameter as columns, and lets the user load, save, randomise, sort,
 * reverse and move them. The columns for all possible banks are built once: a new bank count only
 * shows or hides them, while their rows are bound anew when the target list has a new revision.
 * The buttons hand their work to the bank functions, and Actualise brings the outcome to the
 * screen, comparing it with what is shown to save repaints. The value buttons point straight into
 * the target records, so a changed list has to reach BindValues before they are used again.
 */
#include "editor/multiparameters/YBankPanel.h"

#include "adapter/YEffectAdapter.h"
#include "adapter/multiparameters/MultiParameterBanks.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "editor/multiparameters/AutoGain.h"
#include "editor/multiparameters/RetiredControls.h"
#include "editor/targets/YLiveWindows.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YMenu.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YColorBox.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/widgets/YScroller.h"
#include "gui/widgets/YSpacer.h"
#include "gui/widgets/YTracker.h"
#include "gui/widgets/YValueButton.h"

namespace {

constexpr int32_t kMostBanks = YMultiParameterParameter::kMostBanks;
constexpr int32_t kBankWidth = 105; // shows "+24.00 semitones" in the small font
// Comes to 4 * (105 + 8) = 452. It is the least client width of the scroller, which has a
// horizontal bar for further columns.
constexpr int32_t kFourBanksWidth = 4 * (kBankWidth + 8); // with their borders

// More targets than these scroll, so that the window still fits on a screen.
constexpr int32_t kMostFixedRows = 10;
constexpr int32_t kScrolledHeight = 400;

constexpr char kInterpolateHelp[] =
    "<name>Interpolate values</name> makes the selected parameter glide from bank to bank. Otherwise it "
    "takes its value from the nearest bank. For example, when it has 0% in bank 1 of 2 and 100% in bank 2, "
    "and you set the multiparameter to 30%, it gets 30% with interpolation, and 0% without.";

constexpr char kPanelHelp[] =
    "<name>Bank control panel</name> contains the banks through which the multiparameter goes. Each one "
    "holds a value for every parameter in the list. Set the number of banks first. Then set the parameters "
    "in the main window as you want them in bank 1, and click its <reference><img icon=save> "
    "button</reference>, which overwrites what the bank held. Go on with bank 2 in the same way. To change a "
    "bank later, click its <reference><img icon=load> button</reference>, change the parameters, and save "
    "them again.";

constexpr char kCountHelp[] = "<name>Number of banks</name> defines how many settings the multiparameter "
                              "holds. The range from 0% to 100% is shared among them, so a change also "
                              "changes what existing automation of the multiparameter does.";

constexpr char kAutoGainHelp[] = "<name>Auto-gain button</name> sets the output gain of each bank so that "
                                 "all banks are equally loud. Add the output gain to the parameters first, "
                                 "and let your sound play while it measures, which takes several seconds.";

constexpr char kBankValueHelp[] = "<name>Value</name> is what the parameter of this row gets in this bank.";

YButton& AddButton(YLayout& layout, const char* name, YContentRef content, const char* help)
{
    YButton& button = layout.Add<YButton>(name, std::move(content));
    button.SetHelp(TranslateText(help));
    return button;
}

YContentRef CreateSortContent(YStdIcon icon)
{
    YContentRef content = YContentData::CreateWithTextAndIcon(TranslateText("Sort banks"), icon);
    // Keeps the two words from being broken into two lines.
    content.MakeWritable().textFlags |= YContentData::kTextSingleLine;
    return content;
}

// The value of one target in one bank.
class YBankValueButton : public YValueButton {
public:
    YBankValueButton(YControl* parent, const YString& name, const YAudioPlugin& plugin)
        : YValueButton(parent, name, std::make_unique<Position>(plugin))
    {
        widestText = "-00.00 dB";
    }

    void Bind(float* variable, int32_t parameterIndex = Position::kNoParameter)
    {
        GetPosition().Bind(variable, parameterIndex);
        // An empty optional differs from every float, so the next ShowChange refreshes the button
        // even if the new variable holds the same number. That matters because another parameter
        // may write this number in another way.
        shown.reset();
    }

    // There are hundreds, and texts are costly.
    void ShowChange()
    {
        if (shown != GetPosition().Get()) {
            Actualise();
        }
    }

    void Actualise() override
    {
        // Noted here and not in ShowChange, so that a refresh from elsewhere counts as well and
        // the next ShowChange doesn't repeat it.
        shown = GetPosition().Get();
        YValueButton::Actualise();
    }

private:
    using Position = YParameterPositionT<float>;

    // The cast is unchecked and relies on the constructor, which made the value as a Position.
    Position& GetPosition() const { return static_cast<Position&>(*GetValue()); }

    std::optional<float> shown;
};

} // namespace

// ---- One bank

class YBankPanel::Column : public YContainer {
public:
    Column(YControl* parent, const YString& name, YBankPanel& panel, int32_t bank)
        : YContainer(parent, name)
        , panel(panel)
        , bank(bank)
    {
        // ShowColumns reveals as many columns as there are banks.
        visible = false;
        YLayout& column = AddLayout<YLayoutVertical>();
        AddIndicator(column);
        AddButtons(column);
        // Gives even a column without rows the width of a bank.
        column.Add<YSpacer>("values", YSize{kBankWidth, 4});
        rows = &column.Add<YContainer>("values").AddLayout<YLayoutVertical>();
    }

    // Fits the number of value buttons to the rows and then binds them all, since a row that stays
    // may have got another record. With 5 buttons and 3 rows the last two are retired; with 3
    // buttons and 5 rows two are added at the end. Afterwards values[i] belongs to targetRows[i].
    void BindValues(const std::vector<Targets::Row>& targetRows)
    {
        for (; values.size() > targetRows.size(); values.pop_back()) {
            values.back()->Bind(nullptr); // its record goes first
            // Not deleted on the spot, since the refresh may have come from a handler of this very
            // button. The pointer leaves the list right after, in the loop's pop_back.
            RetireControl(*values.back());
        }
        while (values.size() < targetRows.size()) {
            values.push_back(
                &rows->Add<YBankValueButton>(IntegerToString(bank), *panel.multiParameter.owner));
            values.back()->SetHelp(TranslateText(kBankValueHelp));
        }
        for (size_t row = 0; row < values.size(); ++row) {
            // The button edits the float in the record itself. The pointer therefore holds only as
            // long as the record does, and each change of the list has to lead here again.
            values[row]->Bind(
                targetRows[row].record->bankValues[bank].GetVariable(), targetRows[row].parameterIndex);
        }
    }

    void ShowValues() const { std::ranges::for_each(values, &YBankValueButton::ShowChange); }

    void ShowLevel(uint8_t level) const
    {
        constexpr int32_t kFullOpacity = 100; // the number must still be read on it

        // Level 255 gives 100, 128 gives 12800 / 255 = 50, and 0 makes the colour fully
        // transparent. The product is computed as an int, so it can't overflow the byte.
        const auto opacity = static_cast<uint8_t>(level * kFullOpacity / 255);
        // The exchange stores the new opacity and yields the old one. Levels that round to the
        // same opacity cause no repaint: 128 and 129 both give 50.
        if (std::exchange(indicator->opacity, opacity) != opacity) {
            indicator->Repaint();
        }
    }

private:
    void AddIndicator(YLayout& column)
    {
        indicator = &column.Add<YColorBox>(name, YContentData::CreateWithText(name));
        indicator->GetContentRef().MakeWritable().alignment = YAlignment::Center;
        indicator->SetFont(YStdFont::Bold);
        indicator->layoutRatio.y = 0;
        indicator->colorSetting.standard = YStdColor::Highlight;
        indicator->cornerRadius = 3;
    }

    void AddButtons(YLayout& column)
    {
        const auto add = [&](const char* buttonName, YContentRef content, const char* helpText) -> YButton& {
            YButton& button = AddButton(column, buttonName, std::move(content), helpText);
            button.layoutRatio.y = 0;
            // The buttons of all columns have the same help, so only those of the first bank are
            // marked as documented.
            button.documented = bank == 0;
            return button;
        };
        add("Load", YContentData::CreateWithStdIcon(YStdIcon::Load),
            "<name><img icon=load> button</name> sets all parameters to the values in this bank.")
            .OnClick.AddHandler<&Column::OnLoadBank>(this);
        add("Save", YContentData::CreateWithStdIcon(YStdIcon::Save),
            "<name><img icon=save> button</name> stores the current values of all parameters in this bank.")
            .OnClick.AddHandler<&Column::OnSaveBankClick>(this);
        add("Random", YContentData::CreateWithText("R"),
            "<name>R button</name> puts random values into the bank.")
            .OnClick.AddHandler<&Column::OnRandomBank>(this);
        add("Process", YContentData::CreateWithStdIcon(YStdIcon::Process),
            "<name><img icon=Process> button</name> shows a menu to move the bank to another place.")
            .OnClick.AddHandler<&Column::OnBankMenu>(this);
    }

    void OnLoadBank() { LoadBank(panel.multiParameter, bank); }
    void OnRandomBank() { RandomizeBank(panel.multiParameter, bank); }
    void OnBankMenu() { panel.OnBankMenu(bank); }

    void OnSaveBankClick()
    {
        SaveBank(panel.multiParameter, bank);
        // Shows the stored values at once, without waiting for a refresh of the whole panel.
        ShowValues();
    }

    YBankPanel& panel;
    // Counts from 0, while the name shown on the indicator is one higher.
    const int32_t bank;
    YColorBox* indicator = nullptr;
    YLayout* rows = nullptr;
    std::vector<YBankValueButton*> values;
};

// ---- Building

YBankPanel::YBankPanel(YControl* parent, YMultiParameter& multiParameter, Targets& targets)
    : YContainer(parent, "Bank")
    , multiParameter(multiParameter)
    , targets(targets)
{
    AddInterpolateBox();
    AddLayout<YLayoutOccupyBorder>(0, 8, 0, 0);

    YPanel& panel = Add<YPanel>("Banks");
    SetClientControl(&panel);
    panel.SetCaption(TranslateText("Bank control"), YCaptionType::Small);
    panel.SetHelp(TranslateText(kPanelHelp));
    AddBankCount(panel);
    AddCommands(panel);
    panel.AddLayout<YLayoutOccupyBorder>(0, 8, 0, 0);
    AddColumns(panel);

    // The list may have been refreshed before this handler was added, so the first call is made by
    // hand. It uses the check box, the tracker, the scroller and the columns, and has to stay
    // behind the lines that create them.
    targets.OnRefreshed.AddHandler<&YBankPanel::OnTargetsRefreshed>(this);
    OnTargetsRefreshed();
}

// Defined here because the unique_ptr to YMenu needs the complete type, which the header only
// declares.
YBankPanel::~YBankPanel() = default;

void YBankPanel::AddInterpolateBox()
{
    interpolateBox =
        &AddLayout<YLayoutTop>().Add<YCheckBox>("Interpolate", TranslateText("Interpolate values"));
    interpolateBox->SetHelp(TranslateText(kInterpolateHelp));
}

void YBankPanel::AddBankCount(YControl& panel)
{
    constexpr int32_t kFewestBanks = 2, kUsualBanks = 4;

    // The value writes the count straight into the multiparameter and keeps it between 2 and
    // kMostBanks.
    auto count = std::make_unique<YValueNumber<int32_t>>(
        multiParameter.bankCount.GetVariable(), kFewestBanks, kMostBanks);
    count->SetDefault(kUsualBanks);
    countTracker = &panel.Add<YTracker>("Banks", std::move(count));
    AddControlWithLabel(panel.AddLayout<YLayoutGrid>(2), MakeLabel("Number of banks"), *countTracker);
    countTracker->SetHelp(TranslateText(kCountHelp));
    // By then the count is already stored. The handler only asks the owner for new captions, and
    // the columns change when the refresh reaches Actualise.
    countTracker->OnChange.AddHandler<&YBankPanel::OnBankCountChanged>(this);
}

void YBankPanel::AddCommands(YControl& panel)
{
    YLayout& row = panel.AddLayout<YLayoutTop>();
    AddButton(row, "SortUp", CreateSortContent(YStdIcon::Up),
        "<name><img icon=up> Sort banks button</name> reorders the banks so that the values of the selected "
        "parameter increase.")
        .OnClick.AddHandler<&YBankPanel::OnSortBanks<YSortOrder::Up>>(this);
    AddButton(row, "SortDown", CreateSortContent(YStdIcon::Down),
        "<name><img icon=down> Sort banks button</name> reorders the banks so that the values of the "
        "selected parameter decrease.")
        .OnClick.AddHandler<&YBankPanel::OnSortBanks<YSortOrder::Down>>(this);
    AddButton(
        row, "Reverse", MakeLabel("Reverse"), "<name>Reverse button</name> reverses the order of the banks.")
        .OnClick.AddHandler<&YBankPanel::OnReverseBanks>(this);
    // Asked only once, while the panel is built, so the button doesn't come or go later.
    if (multiParameter.owner->HasCorrectableGain()) {
        AddButton(row, "Auto-gain", MakeLabel("Auto-gain"), kAutoGainHelp)
            .OnClick.AddHandler<&YBankPanel::OnAutoGain>(this);
    }
}

void YBankPanel::AddColumns(YControl& panel)
{
    scroller = &panel.Add<YScroller>("Scroller", YScrollBars{.horizontal = true});
    scroller->minClientSize.x = kFourBanksWidth;
    panel.SetClientControl(scroller);
    YLayout& row = scroller->container.AddLayout<YLayoutHorizontal>();
    // The columns are added in the order of the banks, so that columns[bank] is the column of that
    // bank, as Actualise and ShowColumns expect.
    for (int32_t bank = 0; bank < kMostBanks; ++bank) {
        columns.push_back(&row.Add<Column>(IntegerToString(bank + 1), *this, bank));
    }
}

// ---- The refresh

void YBankPanel::Actualise()
{
    // Has to come before the loop below, which runs up to shownCount. When the count grows from 4
    // to 6, the two new columns thus get their levels and values in the same call.
    if (const int32_t count = multiParameter.bankCount; count != shownCount) {
        ShowColumns(count);
    }
    // Has room for the most banks. Only the first shownCount entries are read, and GetBankLevels
    // has to set those.
    uint8_t levels[kMostBanks];
    GetBankLevels(multiParameter, levels);
    for (int32_t bank = 0; bank < shownCount; ++bank) {
        columns[bank]->ShowLevel(levels[bank]);
        columns[bank]->ShowValues();
    }
}

void YBankPanel::OnTargetsRefreshed()
{
    // The box edits the flag of the selected target directly, so it is pointed at the right one at
    // every refresh, even if the list itself is unchanged.
    interpolateBox->SetCheck(targets.GetSelectedTarget().interpolate.GetVariable());
    interpolateBox->Actualise();
    // The exchange notes the present revision and yields the one shown before. If both are equal,
    // the bindings still hold and the rows stay as they are.
    if (std::exchange(shownRevision, targets.GetRevision()) != targets.GetRevision()) {
        ShowRows();
    }
    // Comes after the binding, which has cleared what the value buttons had shown, so that they
    // get their texts here.
    Actualise();
}

void YBankPanel::ShowRows()
{
    {
        // The inner block ends the suspension before the window is measured below.
        const YSuspendedUpdates suspended(*this);
        // Hidden columns are bound as well. Otherwise their buttons would keep pointers into
        // records that may be gone, and would show stale rows once the bank count grows.
        for (Column* const column : columns) {
            column->BindValues(targets.GetRows());
        }
        // With 10 rows there is no vertical bar and no least height. With 11 the bar appears and
        // the least height becomes 400.
        const bool scrolls = std::ssize(targets.GetRows()) > kMostFixedRows;
        scroller->verticalBar.SetVisible(scrolls);
        scroller->minClientSize.y = scrolls ? kScrolledHeight : 0;
    }
    root->MeasureAnew(); // it may have to grow
}

void YBankPanel::ShowColumns(int32_t count)
{
    shownCount = count;
    // The count may have been changed by something other than the tracker, so the tracker is
    // refreshed too.
    countTracker->Actualise();
    {
        const YSuspendedUpdates suspended(*this);
        for (int32_t bank = 0; bank < kMostBanks; ++bank) {
            columns[bank]->SetVisible(bank < count);
        }
    }
    // Done after the suspension has ended, since other columns are visible now and the scroller
    // has more or less to scroll.
    scroller->Actualise();
}

// ---- What the user does. The multiparameter asks for the refresh.

void YBankPanel::OnBankCountChanged() { multiParameter.owner->UpdateMultiParameterCaptions(); }

template <YSortOrder order> void YBankPanel::OnSortBanks()
{
    const std::vector<Targets::Row>& rows = targets.GetRows();
    // Looks for the row whose record is the selected target, comparing addresses. For the third
    // row SortBanks gets 2. The selected target has to be in the list, or the index would be the
    // number of rows.
    const auto selected = std::ranges::find(rows, &targets.GetSelectedTarget(), &Targets::Row::record);
    SortBanks(multiParameter, static_cast<int32_t>(selected - rows.begin()), order);
}

void YBankPanel::OnReverseBanks() { ReverseBanks(multiParameter); }

void YBankPanel::OnAutoGain()
{
    // The cast is unchecked: the root of this panel has to be a YLiveWindow.
    auto& window = static_cast<YLiveWindow&>(*root);
    // The callback turns true once the window is dismissed or the target list is no longer the one
    // at the click. The revision is copied when the lambda is made, while the current one is read
    // at each call.
    RunAutoGain(multiParameter, window, [&, revision = targets.GetRevision()] {
        return window.IsDismissed() || targets.GetRevision() != revision;
    });
}

void YBankPanel::OnBankMenu(int32_t bank)
{
    // Kept in a member because OnMoveBank reads the choice from it. A new menu destroys the one
    // before.
    menu = std::make_unique<YMenu>(this, "PresetProcessMenu");
    // The menu only yields the destination, so the bank it was opened for is remembered here.
    menuBank = bank;
    for (int32_t place = 0; place < shownCount; ++place) {
        // The id is the place counted from 0, so "Move to bank 3" has id 2. The bank's own place
        // stays in the list, disabled, so that the numbers have no gap.
        menu->AddItem(TranslateText("Move to bank ") + IntegerToString(place + 1), YStdIcon::Process, place)
            .enabled = place != bank;
    }
    menu->OnClose.AddHandler<&YBankPanel::OnMoveBank>(this);
    menu->Show(this);
}

// Without a choice that is no bank.
void YBankPanel::OnMoveBank() { MoveBank(multiParameter, menuBank, static_cast<int32_t>(menu->chosenId)); }
