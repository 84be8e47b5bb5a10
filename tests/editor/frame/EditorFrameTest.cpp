#include "tests/editor/EditorTest.h"

namespace {

class EditorFrame : public EditorTest { };

TEST_F(EditorFrame, BypassGoesToTheSoundAndTheHost)
{
    host.Open();
    desktop.Click(FindCaptionButton("Bypass"));
    EXPECT_TRUE(plugin.settings.bypass);
    EXPECT_EQ(host.TakeAutomation(), (std::map<int32_t, double>{{YHostMessenger::kBypass, 1}}));
}

} // namespace
