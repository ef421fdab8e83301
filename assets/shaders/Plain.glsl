// The colour as it is, without any light.
//@ color _BaseColor FFFFFF
//@ texture _BaseMap white

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    vec4 texel = texture(_BaseMap, Uv.xy);
    return vec4(ThroughAir(texel.rgb * VertexColor.rgb * BaseColor.rgb, 1.0), 1.0);
}
#endif
