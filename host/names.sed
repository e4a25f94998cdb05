# Makes tables of some namespaces of platform/names.h. What it can't read stays as it is, and no compiler takes that.
:next
$!N
# A definition may go on in the next line, and so may its comment.
/=\n|\n +\/\// {
  s/\n *(\/\/ )?/ /
  b next
}
/^namespace (attribute|value|report|code|calibrationKey|accessory) \{/,/^\}/ {
  s/^namespace (\w+) \{[^\n]*/constexpr tName \1s[] = {/
  s/accessorys/accessories/
  s/^inline constexpr [iu]32 (\w+) = +(-?[0-9]+);( *\/\/ ([^\n]*))?/{\2, "\1", R"(\4)"},/
  s/^\}[^\n]*/};/
  P
}
D
