// Sparks, stars and shards from one sheet. The alpha byte of a particle's colour is the number of its cell; it fades out at
// the end of its life.
//@ queue 3000
//@ blend alpha
//@ cull off
//@ color _BaseColor FFFFFF 1
//@ texture _BaseMap disc
//@ float _Columns 4
//@ float _Rows 4

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    float cell = floor(VertexColor.a * 255.0 + 0.5);
    vec2 corner = vec2(mod(cell, _Columns), _Rows - 1.0 - floor(cell / _Columns));
    vec4 texel = texture(_BaseMap, (corner + clamp(Uv.xy, 0.01, 0.99)) / vec2(_Columns, _Rows));
    float fade = 1.0 - smoothstep(0.65, 1.0, Uv.z);
    return vec4(ThroughAir(texel.rgb * VertexColor.rgb * BaseColor.rgb, 0.5), texel.a * fade * BaseColor.a);
}
#endif
