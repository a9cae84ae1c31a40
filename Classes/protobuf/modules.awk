# Divides schemas into the modules that their comments "// module X" begin, so that a change in one of them rebuilds
# only who speaks of it. Each module becomes a schema of its own, FOLDER/X.proto; the divided one becomes a list of them.
#     awk -v out=DIR -f modules.awk folder=FOLDER SCHEMA...
FNR == 1 {
    schema = FILENAME
    sub(/.*\//, "", schema)
    schemas[schema] = ""
    module = ""
}
/^\/\/ module / {
    module = folder "/" $3 ".proto"
    if (!(module in text)) schemas[schema] = schemas[schema] "import public \"" module "\";\n"
    text[module] = text[module] ""
    next
}
/^import / { schemas[schema] = schemas[schema] "import public " $2 "\n" }
/^option / { option[schema] = $0 }
module == "" { next }
/^(message|enum) / { home[$2] = module }
$1 == "optional" || $1 == "repeated" {
    user[++uses] = module
    used[uses] = $2
}
{
    text[module] = text[module] $0 "\n"
    options[module] = option[schema]
}
END {
    for (i = 1; i <= uses; i++) {
        module = user[i]
        other = home[used[i]]
        if (other == "" || other == module || (module, other) in imported) continue
        imported[module, other] = 1
        imports[module] = imports[module] "import \"" other "\";\n"
    }
    for (module in text)
        printf "syntax = \"proto2\";\n%s%s\n%s", imports[module], options[module], text[module] > (out "/" module)
    for (schema in schemas)
        printf "syntax = \"proto2\";\n%s%s\n", schemas[schema], option[schema] > (out "/" schema)
}
