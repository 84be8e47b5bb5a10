#pragma once

// Whether a setter posts OnChange. Code that only shows a state keeps quiet; the user's input notifies.
enum class YNotify : bool { No, Yes };
