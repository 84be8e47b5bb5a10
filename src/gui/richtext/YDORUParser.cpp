/*
 * Turns a stream of tags and text into paragraphs, rows and objects below a root container.
 * OnElement offers a tag to the Apply methods in turn, and one that none of them knows is looked
 * up among the tag sets, whose records are replayed through OnElement. Content goes to container,
 * and text to paragraph, which is null when the next text has to start a new one. Format tags
 * change stacks whose tops SyncRun hands to the paragraph, so formats outlive paragraphs and
 * cells.
 */
#include "gui/richtext/YDORUParser.h"

#include "core/YStream.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "gui/richtext/DORUAttributes.h"

namespace {

// Tag sets may call each other, and each level of rows multiplies the work of the layout.
constexpr int32_t kDeepestReplay = 16;
// Counted over the whole document and never reset, for opening and closing alike: a set of 10
// records opened and closed 5,000 times just reaches the limit.
constexpr int32_t kMostReplayedRecords = 100'000;
constexpr size_t kDeepestRows = 8;

template <typename Meaning> struct Tag {
    const char* name;
    Meaning meaning;
};

constexpr Tag<YStdFont> kFontTags[] = {{"b", YStdFont::Bold}, {"i", YStdFont::Italic}, {"s", YStdFont::Small},
    {"l1", YStdFont::Large1}, {"l2", YStdFont::Large2}, {"l3", YStdFont::Large3}, {"l4", YStdFont::Large4},
    {"normal", YStdFont::Normal}};

constexpr Tag<YStdColor> kColorTags[] = {{"cd", YStdColor::Text}, {"cred", YStdColor::Red},
    {"cgreen", YStdColor::Green}, {"cblue", YStdColor::Blue}, {"clight", YStdColor::Light},
    {"cdark", YStdColor::Dark}};

constexpr Tag<YDORUAlignment> kAlignmentTags[] = {{"left", YDORUAlignment::Left},
    {"center", YDORUAlignment::Center}, {"right", YDORUAlignment::Right},
    {"justify", YDORUAlignment::Justify}};

enum class Object { Image, Line, Rectangle, Indicator };
constexpr Tag<Object> kObjectTags[] = {{"img", Object::Image}, {"hline", Object::Line},
    {"rectangle", Object::Rectangle}, {"indicator", Object::Indicator}};

// Tags that the code below compares by name. The list serves only IsBuiltInTag, so a new tag of
// this kind needs an entry here besides its branch.
constexpr const char* kOtherTags[] = {"alpha", "ci", "p", "tr", "td", "li", "tagset"};

bool IsTag(const YString& name, const YString& tag)
{
    return name.GetLength() == tag.GetLength() && CompareNoCase(name, tag) == 0;
}

template <typename Meaning, size_t Count>
std::optional<Meaning> FindTag(const YString& name, const Tag<Meaning> (&tags)[Count])
{
    const auto tag = std::ranges::find_if(tags, [&](const auto& each) { return IsTag(name, each.name); });
    return tag == std::end(tags) ? std::nullopt : std::optional(tag->meaning);
}

template <typename T> void PushOrPop(std::vector<T>& stack, T value, bool closing)
{
    // A closing tag takes off the top whatever its own name is: b, i and a closing b leave bold.
    // With nothing open it is ignored.
    if (!closing) {
        stack.push_back(value);
    } else if (!stack.empty()) {
        stack.pop_back();
    }
}

template <typename T> std::optional<T> GetTop(const std::vector<T>& stack)
{
    return stack.empty() ? std::nullopt : std::optional(stack.back());
}

} // namespace

bool YDORUParser::IsBuiltInTag(const YString& name)
{
    return FindTag(name, kFontTags) || FindTag(name, kColorTags) || FindTag(name, kAlignmentTags)
        || FindTag(name, kObjectTags)
        || std::ranges::any_of(kOtherTags, [&](const char* tag) { return IsTag(name, tag); });
}

bool YDORUParser::OnElement(const YString& name, YAttributeList& attributes, bool closing)
{
    // Tested before recording, so a tagset tag is never recorded itself. A replay can therefore
    // not add a set, which could invalidate the loop over tagSets below.
    if (IsTag(name, "tagset")) {
        isRecording = !closing;
        if (isRecording) {
            tagSets.push_back({GetLastAttribute(attributes, "name", ""), {}});
        }
    } else if (isRecording) {
        tagSets.back().records.push_back({name, attributes, closing});
    } else if (!ApplyFormatTag(name, attributes, closing) && !ApplyParagraphTag(name, attributes, closing)
        && !ApplyTableTag(name, attributes, closing) && !ApplyObjectTag(name, attributes, closing)) {
        // Built-in tags have been handled by now, so a set with such a name is never replayed.
        // Sets that share a name are replayed one after the other.
        for (TagSet& tagSet : tagSets) {
            if (IsTag(name, tagSet.name)) {
                Replay(tagSet, closing);
            }
        }
    }
    return false;
}

bool YDORUParser::OnText(YString text)
{
    if (container) {
        if (!paragraph) {
            NewParagraph();
        }
        paragraph->AppendText(text);
    }
    return false;
}

bool YDORUParser::ApplyFormatTag(const YString& name, const YAttributeList& attributes, bool closing)
{
    if (const auto font = FindTag(name, kFontTags)) {
        PushOrPop(fonts, *font, closing);
    } else if (const auto color = FindTag(name, kColorTags)) {
        PushOrPop(colors, *color, closing);
    } else if (IsTag(name, "alpha")) {
        const int64_t alpha = StringToInteger(GetLastAttribute(attributes, "value", "255"));
        PushOrPop(alphas, static_cast<uint8_t>(alpha), closing);
    } else if (IsTag(name, "ci")) {
        inversions += closing ? -1 : 1;
    } else {
        return false;
    }
    // The stacks change even without a container, so a format opened between two cells applies in
    // the next one.
    if (container) {
        SyncRun();
    }
    return true;
}

bool YDORUParser::ApplyParagraphTag(const YString& name, const YAttributeList& attributes, bool closing)
{
    const std::optional<YDORUAlignment> named = FindTag(name, kAlignmentTags);
    if (!named && !IsTag(name, "p")) {
        return false;
    }
    // Opening and closing both end the current paragraph, so text after a closing tag starts a new
    // one.
    paragraph = nullptr;
    if (!closing) {
        alignment = named.value_or(alignment);
        if (container) {
            NewParagraph();
            ReadAttributes(attributes, *paragraph);
        }
    }
    return true;
}

bool YDORUParser::ApplyTableTag(const YString& name, const YAttributeList& attributes, bool closing)
{
    if (IsTag(name, "tr")) {
        if (closing && !openRows.empty()) {
            CloseRow();
        } else if (!closing && container) {
            ReadAttributes(attributes, OpenRow());
        }
    } else if (IsTag(name, "li")) {
        if (closing) {
            CloseRow();
        } else if (container) {
            OpenListRow(attributes);
        }
    } else if (!IsTag(name, "td")) {
        return false;
    } else if (!openRows.empty()) {
        // A new cell may move the earlier ones in memory, so its address is taken only after it
        // has been added. Just the innermost row gets cells, so those that hold it stay in place
        // while it is open.
        YDORUTableCell* const cell = closing ? nullptr : &openRows.back()->cells.emplace_back();
        if (cell) {
            ReadAttributes(attributes, *cell);
        }
        Enter(cell);
    }
    return true;
}

bool YDORUParser::ApplyObjectTag(const YString& name, const YAttributeList& attributes, bool closing)
{
    const std::optional<Object> object = FindTag(name, kObjectTags);
    // A known tag is used up even where it has no effect, so it is not looked up among the tag
    // sets.
    if (!object || closing || !container) {
        return object.has_value();
    }
    switch (*object) {
    case Object::Image: {
        YDORUImage image;
        ReadAttributes(attributes, image);
        // Also makes a paragraph if there is none, so the next line can rely on it.
        SyncRun();
        paragraph->AppendImage(image);
        break;
    }
    case Object::Line:
        ReadAttributes(attributes, container->Add<YDORULine>());
        paragraph = nullptr;
        break;
    // After these two, text goes on in the paragraph above them.
    case Object::Rectangle: ReadAttributes(attributes, container->Add<YDORURectangle>()); break;
    case Object::Indicator: ReadAttributes(attributes, container->Add<YDORUIndicator>()); break;
    }
    return true;
}

// Closing a set closes what it has opened, the last tag first.
void YDORUParser::Replay(TagSet& tagSet, bool closing)
{
    // All records count, even those skipped on closing. The limits also stop a set that calls
    // itself, directly or through another.
    replayedRecords += static_cast<int32_t>(tagSet.records.size());
    if (++replayDepth > kDeepestReplay || replayedRecords > kMostReplayedRecords) {
        ThrowInvalidContents("Tag sets are nested too deeply or used too often.");
    }
    if (closing) {
        // A set of p, b and ci is closed as ci, b, p.
        for (auto record = tagSet.records.rbegin(); record != tagSet.records.rend(); ++record) {
            if (!record->closing) {
                OnElement(record->name, record->attributes, true);
            }
        }
    } else {
        for (TagRecord& record : tagSet.records) {
            OnElement(record.name, record.attributes, record.closing);
        }
    }
    --replayDepth;
}

void YDORUParser::NewParagraph()
{
    paragraph = &container->Add<YDORUParagraph>();
    paragraph->alignment = alignment;
    paragraph->singleLine = singleLine;
    SyncRun();
}

// Gives the text that follows the format of the open tags.
void YDORUParser::SyncRun()
{
    // NewParagraph calls back, but with paragraph set, so this goes one level deep.
    if (!paragraph) {
        return NewParagraph();
    }
    paragraph->SetFormat({GetTop(fonts), GetTop(colors), GetTop(alphas).value_or(255), inversions > 0});
}

YDORUTableRow& YDORUParser::OpenRow()
{
    if (openRows.size() == kDeepestRows) {
        ThrowInvalidContents("Rows are nested too deeply.");
    }
    // The row has to be added before Enter clears the container; content is then dropped until a
    // cell opens.
    openRows.push_back(&container->Add<YDORUTableRow>());
    Enter(nullptr);
    return *openRows.back();
}

void YDORUParser::OpenListRow(const YAttributeList& attributes)
{
    const int64_t size = StringToInteger(GetLastAttribute(attributes, "size", "2"));
    std::vector<YDORUTableCell>& cells = OpenRow().cells;
    // Both cells are made before the address of the second is taken, since growing the list could
    // move them. The bullet's column fits its icon, and the text cell, which names no width, gets
    // the rest.
    cells.resize(2);
    cells[0].autosize = true;
    cells[0].verticalAlignment = YVerticalObjectLayout::Center;
    cells[0].Add<YDORUImage>().picture = size == 1 ? YStdIcon::Bullet1
        : size == 2                                ? YStdIcon::Bullet2
                                                   : YStdIcon::Bullet3;
    Enter(&cells[1]);
}

void YDORUParser::CloseRow()
{
    // A closing li comes here without a check and throws if no row is open, whereas ApplyTableTag
    // ignores such a tr.
    if (openRows.empty()) {
        ThrowIndexOutOfRange();
    }
    openRows.pop_back();
    // The outer row has a cell: a row opens only where there is a container, and inside a row that
    // is its last cell.
    Enter(openRows.empty() ? &root : &openRows.back()->cells.back()); // the cell that holds the closed row
}

void YDORUParser::Enter(YDORUContainer* newContainer)
{
    // Both change together, so that text never continues a paragraph of another container.
    container = newContainer;
    paragraph = nullptr;
}
